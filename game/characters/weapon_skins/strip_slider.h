#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/touch_handlers.h"

/// A ruler that slides below a fixed needle: its content goes from 0 to the left by its length. A tap brings
/// what lies there below the needle.
class StripSlider : public Component, public PressHandler, public DragHandler, public WheelHandler {
public:
    void Slide(float way);

    void OnPointerClick(const Touch& touch) override;
    void OnDrag(const Touch& touch) override { Slide(touch.movement.x / object->Scale().x); }
    void OnDragEnd(const Touch&) override { moved(); }
    void OnWheel(Vec2 steps) override { Slide(-steps.y * wheelStep); }

private:
    void LateUpdate() override;

    static constexpr float wheelStep = 20;

    Ref<RectTransform> content;
    float length = 802;
    Event<> moved;  // also by code, and once more when the finger leaves it

    float before = 0;
};
