#pragma once

#include "engine/physics/body.h"

/// Shapes a jump: one gravity on the way up, another on the way down, and none for a moment between them.
class TestFly : public Component {
public:
    void Launch();

    Ref<Body> body;
    Vec3 launchVelocity;
    float gravitySwitchSpeed = 0;  // the upward speed below which it falls
    Vec3 riseGravity, fallGravity;
    float apexHangTime = 0;

private:
    void Update() override;
    void OnDestroyed() override;

    Vec3 lastVelocity;
    float hangTimer = 0;
    double launchTime = 0;
};
