#pragma once

#include "engine/data/date_time.h"

/// The start of the race that runs at this moment. They last a week each.
DateTime RaceAt(DateTime moment);
