#include "game/ui/lerp_anim_ui.h"

#include "engine/time/time.h"

COMPONENT(LerpAnimUI, destinationPos)

void LerpAnimUI::MoveToDestination(float duration) { MoveRoutine(duration, destinationPos); }

void LerpAnimUI::ResetPosition() {
    StopRoutines(this);
    object->SetPosition(startPosition);
}

Routine LerpAnimUI::MoveRoutine(float arriveTime, Ref<Object> endPoint) {
    const Vec3 start = object->Position();
    for (float elapsed = 0; elapsed < arriveTime; elapsed += Time::Delta()) {
        object->SetPosition(Mix(start, endPoint->Position(), elapsed / arriveTime));
        co_await NextFrame();
    }
    object->SetPosition(endPoint->Position());
    StopRoutines(this);
}
