#include "engine/canvas/list_layout.h"

COMPONENT(ListLayout, isHorizontal, spacing, stretches, shares, isReversed)

Vec2 ListLayout::SizeOf(const RectTransform& child, Vec2 inner) const {
    Vec2 size = child.size;
    if (stretches) Across(size) = Across(inner);
    return child.ApplyRule(size, inner);
}

Vec2 ListLayout::ContentSize(Vec2 room) const {
    const Vec2 inner = WithoutPadding(room);
    Vec2 content;
    int count = 0;
    ForEachPlaced([&](const RectTransform& child) {
        Vec2 size = SizeOf(child, inner);
        Along(content) += Along(size) + (count++ ? spacing : 0);
        Across(content) = std::max(Across(content), Across(size));
    });
    return {content.x + padding.x + padding.z, content.y + padding.y + padding.w};
}

void ListLayout::Arrange(Vec2 room) const {
    Vec2 inner = WithoutPadding(room);
    Vec2 content = WithoutPadding(ContentSize(room));
    float share = 0;
    if (shares) {
        int count = 0;
        ForEachPlaced([&](const RectTransform&) { ++count; });
        share = (Along(inner) + spacing) / static_cast<float>(count) - spacing;
        content = inner;
    }
    float passed = 0;
    ForEachPlaced([&](RectTransform& child) {
        Vec2 size = SizeOf(child, inner);
        if (shares) Along(size) = share;
        Vec2 block = content;
        Across(block) = Across(size);
        Vec2 place = Align(block, room);
        Along(place) += isReversed ? Along(content) - passed - Along(size) : passed;
        passed += Along(size) + spacing;
        Place(child, place, size);
    });
}
