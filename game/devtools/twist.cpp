#include "game/devtools/twist.h"

#include "engine/time/time.h"

COMPONENT(Twist, speed)

void Twist::Update() {
    object->SetLocalRotation(object->LocalRotation() * FromAngles({0, speed * Time::Delta(), 0}));
}
