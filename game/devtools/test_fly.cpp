#include "game/devtools/test_fly.h"

#include "engine/log/log.h"
#include "engine/physics/gravity.h"
#include "engine/physics/physics.h"
#include "engine/time/time.h"

COMPONENT(TestFly, body, launchVelocity, gravitySwitchSpeed, riseGravity, fallGravity, apexHangTime, Launch)

void TestFly::Launch() {
    Gravity::Set(riseGravity);
    body->SetVelocity(launchVelocity);
    launchTime = Time::Now();
}

void TestFly::Update() {
    const Vec3 velocity = body->Velocity();
    if (lastVelocity.y > 0 && velocity.y <= 0) {
        LogInfo(std::to_string(Time::Now() - launchTime));
        hangTimer = apexHangTime;
    }
    Gravity::Set(velocity.y < gravitySwitchSpeed ? fallGravity : riseGravity);
    if (hangTimer > 0) {
        Gravity::Set(*body, {});
        hangTimer -= Time::Delta();
    }
    lastVelocity = velocity;
}

// The world goes on after this test.
void TestFly::OnDestroyed() { Gravity::Set({0, -Physics::gravity, 0}); }
