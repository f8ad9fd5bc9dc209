#include "game/hud/joystick_rotation.h"

COMPONENT(JoystickRotation, RotationEnabled, onPointerDownCallback, onPointerUpCallback, onBeginDragCallback,
          onDragCallback, onEndDragCallback)

void JoystickRotation::OnPointerDown(const Touch& touch) {
    ++PressedCount;
    onPointerDownCallback(touch);
}

void JoystickRotation::OnPointerUp(const Touch& touch) {
    --PressedCount;
    onPointerUpCallback(touch);
}

void JoystickRotation::OnDragBegin(const Touch&) {
    ++PressedCount;
    if (RotationEnabled) onBeginDragCallback();
}

void JoystickRotation::OnDrag(const Touch& touch) {
    if (RotationEnabled) onDragCallback(touch.movement);
}

void JoystickRotation::OnDragEnd(const Touch&) {
    --PressedCount;
    if (RotationEnabled) onEndDragCallback();
}
