#pragma once

#include "engine/canvas/touch_handlers.h"
#include "engine/object/object.h"

/// A touch area that tells how fingers move, to turn the camera.
class JoystickRotation : public Component, public PressHandler, public DragHandler {
public:
    /// When off, only presses and releases are told.
    bool RotationEnabled = true;

    Event<Touch> onPointerDownCallback, onPointerUpCallback;
    Event<> onBeginDragCallback, onEndDragCallback;
    Event<Vec2> onDragCallback;  // pixels since the last frame

    // An aim is corrected by tenths of a millimetre, and no palm at the edge takes it from the thumb.
    DragManner Manner() const override { return {.slack = 0, .takesSeveral = true, .takesLate = true}; }
    void OnPointerDown(const Touch& touch) override;
    void OnPointerUp(const Touch& touch) override;
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;
};
