#include "game/hud/joystick_rotation.h"

COMPONENT(JoystickRotation, isMultiTouch, RotationEnabled, onPointerDownCallback, onPointerUpCallback,
          onBeginDragCallback, onDragCallback, onEndDragCallback)

void JoystickRotation::OnPointerDown(const Touch& touch) {
    if (!finger) {
        ++PressedCount;
    } else if (!isMultiTouch) {
        return;
    }
    finger = touch.finger;
    onPointerDownCallback(touch);
}

void JoystickRotation::OnPointerUp(const Touch& touch) {
    if (touch.finger != finger) return;
    --PressedCount;
    finger.reset();
    onPointerUpCallback(touch);
}

void JoystickRotation::OnDragBegin(const Touch& touch) {
    if (Follows(touch)) onBeginDragCallback();
}

void JoystickRotation::OnDrag(const Touch& touch) {
    if (Follows(touch)) onDragCallback(touch.movement);
}

// By then the finger has been released.
void JoystickRotation::OnDragEnd(const Touch&) {
    if (RotationEnabled) onEndDragCallback();
}
