/*
 * Moves its object evenly to the place of another element within a given time.
 */
#include "game/ui/lerp_anim_ui.h"

#include "engine/time/time.h"

COMPONENT(LerpAnimUI, destinationPos)

void LerpAnimUI::MoveToDestination(float duration) { MoveRoutine(duration, destinationPos); }

void LerpAnimUI::ResetPosition() {
    StopRoutines(this);
    Rectangle()->Refresh();  // or the last step of this frame would count as its new place
    Rectangle()->anchoredPosition = startPosition;
}

Routine LerpAnimUI::MoveRoutine(float arriveTime, Ref<RectTransform> endPoint) {
    // Asked anew at each step, so a destination that moves is still met.
    const auto end = [&] {
        endPoint->Refresh();
        return endPoint->object->Position();
    };
    const Vec3 start = object->Position();
    for (float elapsed = 0; elapsed < arriveTime; elapsed += Time::Delta()) {
        object->SetPosition(Mix(start, end(), elapsed / arriveTime));
        co_await NextFrame();
    }
    // The loop stops short of the full way; a duration of zero skips it and lands here at once.
    object->SetPosition(end());
    // Ends other moves of this component, which would pull the object away again.
    StopRoutines(this);
}
