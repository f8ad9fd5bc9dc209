#pragma once

#include "game/events/race_system.h"

/// What a change in the race means for the player, and remembers it; empty: nothing to tell.
std::string TakeRaceNotice(const RankChangeNotice& notice);
