/*
 * Brings the stick to the finger for a drag and puts it back afterwards. The place to return to is
 * held in home, which GoHome empties, so a second call moves nothing.
 */
#include "game/hud/variable_joystick.h"

#include "game/ui/ui_manager.h"

COMPONENT(VariableJoystick, moveThreshold, joystickType)

void VariableJoystick::SetMode(JoystickType type) {
    joystickType = type;
    if (type == JoystickType::Fixed) GoHome();
}

void VariableJoystick::GoHome() {
    if (home) background->anchoredPosition = *home;
    home.reset();
}

void VariableJoystick::OnDragBegin(const Touch& touch) {
    if (joystickType != JoystickType::Fixed) {
        home = background->anchoredPosition;
        const Vec2 way = touch.start - background->ScreenRect().Center();
        background->anchoredPosition = background->anchoredPosition + way * UiManager::uiScale;
    }
    Joystick::OnDragBegin(touch);
}

void VariableJoystick::OnDragEnd(const Touch& touch) {
    GoHome();
    Joystick::OnDragEnd(touch);
}

Vec2 VariableJoystick::ApplyMagnitude(Vec2 way) {
    const float length = Length(way);
    if (home && joystickType == JoystickType::Dynamic && length > moveThreshold) {
        // Follows by just the excess if size is two radii: with threshold 1 and length 1.5, way
        // shrinks to 0.5 radii, and half of that times size is 0.5 radii.
        background->anchoredPosition =
            background->anchoredPosition + way * ((1 - moveThreshold / length) / 2) * background->size;
    }
    return Joystick::ApplyMagnitude(way);
}
