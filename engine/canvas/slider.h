#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/touch_handlers.h"

/// A value that is seen as the length of its bar and changed by dragging its handle. Without a handle it only
/// shows something, like progress.
class Slider : public Component, public PressHandler, public DragHandler {
public:
    float minimum = 0;
    float maximum = 1;
    bool wholeNumbers = false;
    bool interactable = true;
    Event<float> changed;

    float Value() const { return value; }
    /// Keeps it between minimum and maximum, and raises changed when it is another one than before.
    void SetValue(float value);
    void SetValueSilently(float value);

    void OnPointerClick(const Touch& touch) override;
    bool TakesDrag(Vec2 way) const override;
    void OnDragBegin(const Touch& touch) override { grip_ = WayToHandle(touch); }
    void OnDrag(const Touch& touch) override { Follow(touch.position + grip_); }

private:
    void OnEnabled() override { SetValueSilently(value); }
    Vec2 WayToHandle(const Touch& touch) const;
    void Follow(Vec2 place);

    float value = 0;
    Ref<RectTransform> fill;    // its parent is the whole length
    Ref<RectTransform> handle;  // the same
    Vec2 grip_;                 // from the finger to the middle of the handle
};
