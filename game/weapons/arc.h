#pragma once

#include "engine/data/math.h"

/// The way of something thrown.
struct Arc {
    Vec3 start, velocity;
    float gravity = 0;  // above 0 pulls down

    Vec3 At(float seconds) const {
        return start + velocity * seconds - Vec3{0, gravity * seconds * seconds / 2, 0};
    }
};
