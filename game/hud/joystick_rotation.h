#pragma once

#include <optional>

#include "engine/canvas/touch_handlers.h"
#include "engine/object/object.h"

/// A touch area that tells how one finger moves, to turn the camera.
class JoystickRotation : public Component, public PressHandler, public DragHandler {
public:
    /// Fingers on all such areas.
    static inline int PressedCount = 0;

    /// When off, only presses and releases are told.
    bool RotationEnabled = true;

    Event<Touch> onPointerDownCallback, onPointerUpCallback;
    Event<> onBeginDragCallback, onEndDragCallback;
    Event<Vec2> onDragCallback;  // pixels since the last frame

    // An aim is corrected by tenths of a millimetre.
    DragManner Manner() const override { return {.slack = 0}; }
    void OnPointerDown(const Touch& touch) override;
    void OnPointerUp(const Touch& touch) override;
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;

private:
    bool Follows(const Touch& touch) const { return RotationEnabled && touch.finger == finger; }

    std::optional<std::int64_t> finger;
    bool isMultiTouch = false;  // a second finger takes over from the first
};
