/*
 * Times a press in Update and reports a hold as soon as timeHold is reached, without waiting for
 * the finger to lift.
 */
#include "game/ui/hold_button.h"

#include "engine/time/time.h"

COMPONENT(HoldButton, timeHold, OnMouseDown, OnClick, OnHolding)

void HoldButton::OnPointerDown(const Touch&) {
    // Another finger must not restart the time.
    if (isPointerDown) return;
    isPointerDown = true;
    isPressHandled = false;
    pointerDownTime = Time::Now();
    OnMouseDown();
}

void HoldButton::OnPointerClick(const Touch&) {
    if (isPressHandled) return;
    OnClick();
    isPressHandled = true;
}

void HoldButton::Update() {
    if (!isPointerDown || Time::Now() - pointerDownTime < timeHold || isPressHandled) return;
    isPointerDown = false;
    OnHolding();
    // The click that may follow on lifting finds this set and stays silent.
    isPressHandled = true;
}
