#pragma once

#include "engine/canvas/touch_handlers.h"
#include "engine/object/object.h"

/// Tells a tap from a long press; one press is never both.
class HoldButton : public Component, public PressHandler {
public:
    Event<> OnMouseDown, OnClick, OnHolding;

    void OnPointerDown(const Touch&) override;
    void OnPointerUp(const Touch&) override { isPointerDown = false; }
    void OnPointerClick(const Touch&) override;

private:
    void Update() override;

    float timeHold = 1;  // seconds of game time
    bool isPointerDown = false;
    double pointerDownTime = 0;
    bool isPressHandled = false;
};
