#pragma once

#include "engine/physics/body.h"

/// Speeds up a body that rises, within limits; any other gets a push.
class TestForceAdditive : public Component {
public:
    void ApplyVelocity();

    Ref<Body> body;
    Vec3 force;  // the factor of each part of the velocity, or the velocity of the push
    Vec3 maxVelocity;
    Vec3 velocity;  // as it was last seen and changed
};
