#pragma once

#include <limits>

#include "engine/data/date_time.h"

/// How long ago a moment of the server's clock was, in its largest unit: "5m", "3h", "12d". Never less than a
/// minute.
std::string TimeAgo(DateTime moment, int mostDays = std::numeric_limits<int>::max());
