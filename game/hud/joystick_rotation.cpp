/*
 * Passes presses and finger movement on to listeners and keeps the shared PressedCount of the
 * match. A press and a drag each add one and take it off at their end, whatever RotationEnabled
 * says, so switching that in mid-drag leaves the count even.
 */
#include "game/hud/joystick_rotation.h"

#include "game/match/gameplay.h"

COMPONENT(JoystickRotation, RotationEnabled, onPointerDownCallback, onPointerUpCallback, onBeginDragCallback,
          onDragCallback, onEndDragCallback)

void JoystickRotation::OnPointerDown(const Touch& touch) {
    ++Gameplay::Current->PressedCount;
    onPointerDownCallback(touch);
}

void JoystickRotation::OnPointerUp(const Touch& touch) {
    --Gameplay::Current->PressedCount;
    onPointerUpCallback(touch);
}

void JoystickRotation::OnDragBegin(const Touch&) {
    ++Gameplay::Current->PressedCount;
    if (RotationEnabled) onBeginDragCallback();
}

void JoystickRotation::OnDrag(const Touch& touch) {
    if (RotationEnabled) onDragCallback(touch.movement);
}

void JoystickRotation::OnDragEnd(const Touch&) {
    --Gameplay::Current->PressedCount;
    if (RotationEnabled) onEndDragCallback();
}
