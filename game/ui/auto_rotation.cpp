/*
 * Turns its object a little further each frame, or sets an angle worked out from the clock alone,
 * so that swings with equal settings stay in step.
 */
#include "game/ui/auto_rotation.h"

#include "engine/time/time.h"

COMPONENT(AutoRotation, rotationSpeed, rotationDirection, isPingPong, eulerAnglesMax)

void AutoRotation::LateUpdate() {
    if (!isPingPong) {
        const Vec3 step = rotationDirection * (rotationSpeed * Time::Delta());
        return object->SetLocalRotation(object->LocalRotation() * FromAngles(step));
    }
    const double way = Time::Now() * rotationSpeed;
    for (const auto axis : {&Vec3::x, &Vec3::y, &Vec3::z}) {
        const double most = eulerAnglesMax.*axis;
        // The division below needs a swing above zero.
        if (most == 0) continue;
        // A triangle wave: with a swing of 120, way 0 gives -60, 120 gives 60 and 240 gives -60
        // again.
        const double rest = way - 2 * most * std::floor(way / (2 * most));
        pingPongAngles.*axis = static_cast<float>(most / 2 - std::abs(rest - most));
    }
    object->SetLocalRotation(FromAngles(pingPongAngles));
}
