#pragma once

#include "engine/data/date_time.h"

struct Visit;

/// The Monday of the week that belongs to a race. On that day its racers enter it; then it runs to the
/// Sunday.
DateTime RaceAt(DateTime moment);

/// The points of a match, if the character is in the race and it runs.
void AddToRace(const Visit& visit, std::int64_t character, int points);
