#pragma once

#include "game/hud/joystick.h"

/// Fixed stays in its place, Floating comes to where the finger begins, Dynamic also follows it.
ENUM(JoystickType, Fixed, Floating, Dynamic)

/// The stick that a player walks with.
class VariableJoystick : public Joystick {
public:
    void SetMode(JoystickType type);

    void OnDragBegin(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;

private:
    void OnDisabled() override { GoHome(); }
    Vec2 ApplyMagnitude(Vec2 way) override;
    void GoHome();

    float moveThreshold = 1;  // radii from which on a dynamic one follows
    JoystickType joystickType = JoystickType::Fixed;
    std::optional<Vec2> home;  // while it is somewhere else
};
