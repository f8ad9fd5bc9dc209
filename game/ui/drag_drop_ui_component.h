#pragma once

#include <limits>

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/touch_handlers.h"

/// Lets a finger move an element between bounds.
class DragDropUiComponent : public Component, public PressHandler, public DragHandler {
public:
    Event<> positionChangedEvent;  // in every frame of a drag

    void OnPointerDown(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnPointerUp(const Touch&) override;

private:
    void OnCreated() override;
    void LateUpdate() override;
    void OnDisabled() override { isDragging = false; }

    static constexpr float endless = std::numeric_limits<float>::max();
    Ref<RectTransform> rectTransform;  // its own when not set
    Vec2 minMaxX{-endless, endless};
    Vec2 minMaxY{-endless, endless};
    Event<Ref<RectTransform>> pointerDownEvent;
    Event<> pointerUpEvent;
    bool isDragging = false;
    Vec2 targetPosition;
    Vec2 grabOffset;
};
