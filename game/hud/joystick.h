#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/touch_handlers.h"

ENUM(AxisOptions, Both, Horizontal, Vertical)

/// A stick in a touch area. It begins with a drag; a mere touch does nothing.
class Joystick : public Component, public DragHandler {
public:
    Event<> onBeginDragCallback;
    Event<Vec2> onDragCallback;  // the direction, up to 1 long
    Event<> onEndDragCallback;

    /// The direction that was told last.
    Vec2 LastOutput() const { return output; }

    /// Moves the stick without a finger.
    void Lean(Vec2 direction);
    void Release();

    DragManner Manner() const override { return {.takesLate = true}; }
    void OnDragBegin(const Touch&) override { onBeginDragCallback(); }
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch&) override { Release(); }

protected:
    void OnEnabled() override { CentreHandle(); }
    void OnStarted() override;

    /// Turns the way of the finger from the middle into what counts, in radii.
    virtual Vec2 ApplyMagnitude(Vec2 way);

    Ref<RectTransform> background;
    Ref<RectTransform> handle;

private:
    void CentreHandle();
    Vec2 Snap(Vec2 direction) const;

    float handleRange = 1;  // how far the handle goes, in radii of its ground
    float deadZone = 0;
    AxisOptions axisOptions = AxisOptions::Both;
    bool snapX = false, snapY = false;  // they only tell -1, 0 or 1

    Vec2 input, output;
};
