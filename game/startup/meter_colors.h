#pragma once

#include "engine/data/math.h"

/// How the counters of the frame rate and of the connection judge what they measure.
struct MeterColors {
    static constexpr Color good{0, 1, 0};
    static constexpr Color fair{1, 0.92156863f, 0.015686275f};
    static constexpr Color bad{1, 0, 0};
};
