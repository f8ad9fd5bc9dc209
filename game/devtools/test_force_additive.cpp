#include "game/devtools/test_force_additive.h"

COMPONENT(TestForceAdditive, body, force, maxVelocity, velocity, ApplyVelocity)

void TestForceAdditive::ApplyVelocity() {
    velocity = body->Velocity();
    if (velocity.y <= 0) return body->SetVelocity(force);
    for (const auto axis : {&Vec3::x, &Vec3::y, &Vec3::z}) {
        const float wanted = velocity.*axis * force.*axis;
        velocity.*axis = wanted < 0 ? 0 : std::min(wanted, maxVelocity.*axis);
    }
    body->SetVelocity(velocity);
}
