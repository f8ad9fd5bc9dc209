#pragma once

#include "engine/canvas/layout.h"

/// Places children below each other, or side by side.
class ListLayout : public Layout {
public:
    bool isHorizontal = false;
    float spacing = 0;
    bool stretches = false;   // each is as wide as the list, or as high when they stand side by side
    bool shares = false;      // each gets the same part of the length
    bool isReversed = false;  // the first child comes last

    Vec2 ContentSize(Vec2 room) const override;
    void Arrange(Vec2 room) const override;

private:
    Vec2 RoomOfEach(Vec2 inner) const;
    Vec2 SizeOf(const RectTransform& child, Vec2 room) const;
    float& Along(Vec2& size) const { return isHorizontal ? size.x : size.y; }
    float& Across(Vec2& size) const { return isHorizontal ? size.y : size.x; }
};
