#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/touch_handlers.h"

/// Moves its content, which is larger than itself, by drags and the mouse wheel. The content is its child,
/// hangs on the edge where it begins, and may be put anywhere by code: from outside its bounds it comes back
/// by itself.
class ScrollView : public Component, public DragHandler, public WheelHandler {
public:
    bool isHorizontal = false;
    bool isVertical = true;
    Ref<RectTransform> content;
    Event<Vec2> changed;  // with Position(), also when code has moved the content
    Event<> touched;      // a finger has come down on it or inside: whatever code moves it by must end

    Vec2 velocity;  // of the content, in its units a second
    void StopMovement() { velocity = {}; }

    /// Which part is seen: 0 0 the lower left, 1 1 the upper right one.
    Vec2 Position() const;
    void SetPosition(Vec2 position);

    bool Stop() override;
    bool TakesDrag(Vec2 way) const override;
    void OnDragBegin(const Touch&) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch&) override { isDragged_ = false; }
    void OnWheel(Vec2 steps) override;

private:
    void OnDisabled() override;
    void LateUpdate() override;

    /// How far the content has to go to fill the view again, when it is moved by this much.
    Vec2 WayBack(Vec2 moved = {}) const;

    bool isDragged_ = false;
    Vec2 finger_;  // where the content would be without bounds
    Vec2 shown_;   // where the finger or its own movement has brought it
    Vec2 before_;  // where it was in the last frame
};
