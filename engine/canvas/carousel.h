#pragma once

#include "engine/canvas/touch_handlers.h"
#include "engine/object/object.h"

/// Its children side by side, or round a wheel, one of them in front. Drags and calls turn it; it always
/// comes to rest on a child.
class Carousel : public Component, public DragHandler {
public:
    float spacing = 300;      // from middle to middle
    bool isEndless = true;    // the last child is followed by the first one
    float shrinking = 0;      // how much smaller the neighbours of the one in the middle are
    std::vector<Vec3> wheel;  // x, y and scale of the child in front, of the next one and so on
    Event<int> focusChanged;  // another child has come to the middle
    Event<int> stopped;

    int Focused() const;
    bool IsMoving() const { return isDragged_ || place_ != goal_; }
    void Turn(int steps);
    void Focus(int child);  // at once

    bool TakesDrag(Vec2 way) const override { return std::abs(way.x) > std::abs(way.y); }
    void OnDragBegin(const Touch&) override { isDragged_ = true; }
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;

private:
    void OnEnabled() override { PlaceChildren(); }
    void LateUpdate() override;
    void PlaceChildren();
    void PlaceOnWheel(Object& child, float way) const;
    int Count() const;

    float place_ = 0;  // the child in the middle, with what lies between two of them
    float goal_ = 0;
    float speed_ = 0;  // of the finger
    bool isDragged_ = false;
    bool wasMoving_ = false;
    int focused_ = 0;
};
