/*
 * Mixes the local rotation toward none in each frame, by a share that grows with the frame's
 * length up to 1.
 */
#include "game/player/rotation_recovery.h"

#include "engine/time/time.h"

COMPONENT(RotationRecovery, recoverySpeed)

void RotationRecovery::Update() {
    const float share = std::clamp(recoverySpeed * Time::Delta(), 0.f, 1.f);
    object->SetLocalRotation(Mix(object->LocalRotation(), Quat(), share));
}
