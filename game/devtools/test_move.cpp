#include "game/devtools/test_move.h"

COMPONENT(TestMove, rollSource, positionSource, target, UpdatePosition)

void TestMove::UpdatePosition() {
    const float roll = ToAngles(rollSource->Rotation()).z;
    target->SetLocalPosition(Turn({0, 0, 1}, -roll) * positionSource->Position());
}
