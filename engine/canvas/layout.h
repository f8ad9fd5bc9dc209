#pragma once

#include "engine/canvas/canvas_parts.h"
#include "engine/canvas/rect_transform.h"

/// Places the active children of its object in their order.
class Layout : public Component {
public:
    Layout();
    ~Layout() override;

    Vec4 padding;      // left, top, right, bottom
    Vec2 align{0, 1};  // of the children in their room: 0 1 upper left, 0.5 0.5 in the middle

    /// What the children need, with the padding, when there is this much room.
    virtual Vec2 ContentSize(Vec2 room) const = 0;
    virtual void Arrange(Vec2 room) const = 0;

protected:
    template <class Visit>
    void ForEachPlaced(const Visit& visit) const {
        object->ForEachChild([&](const Object& child) {
            auto* rect = CanvasParts::Of(child).rect;
            if (rect && rect->followsLayout && child.IsSwitchedOn()) visit(*rect);
        });
    }
    Vec2 WithoutPadding(Vec2 room) const;
    /// The upper left corner of a block in the room, y down.
    Vec2 Align(Vec2 block, Vec2 room) const;
    static void Place(RectTransform& child, Vec2 upperLeft, Vec2 size);
};
