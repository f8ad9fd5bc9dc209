/*
 * Enters a layout in its object's canvas parts and gives derived layouts the shared arithmetic:
 * Align finds the corner of a block with y down, and Place turns such a corner into a child's
 * anchored position.
 */
#include "engine/canvas/layout.h"

COMPONENT(Layout, padding, align)

Layout::Layout() { CanvasParts::Of(*object).layout = this; }
Layout::~Layout() { CanvasParts::Of(*object).layout = nullptr; }

Vec2 Layout::WithoutPadding(Vec2 room) const {
    return {room.x - padding.x - padding.z, room.y - padding.y - padding.w};
}

Vec2 Layout::Align(Vec2 block, Vec2 room) const {
    const Vec2 inner = WithoutPadding(room);
    // The factor is turned round because an align.y of 1 means the top, where y is 0.
    return {padding.x + align.x * (inner.x - block.x), padding.y + (1 - align.y) * (inner.y - block.y)};
}

void Layout::Place(RectTransform& child, Vec2 upperLeft, Vec2 size) {
    child.anchorMin = child.anchorMax = {0, 1};
    child.size = size;
    // From the upper left anchor with y up: a centred pivot, size 100 by 40 and corner (10, 20)
    // give (60, -40).
    child.anchoredPosition = {upperLeft.x + child.pivot.x * size.x,
                              (child.pivot.y - 1) * size.y - upperLeft.y};
}
