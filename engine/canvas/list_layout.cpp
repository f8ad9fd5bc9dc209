/*
 * Lines children up one after another, measuring along the list and across it. ContentSize and
 * Arrange both take each child's size from SizeOf with the same room, so the sum found first
 * matches the places given later.
 */
#include "engine/canvas/list_layout.h"

COMPONENT(ListLayout, isHorizontal, spacing, stretches, shares, isReversed)

Vec2 ListLayout::RoomOfEach(Vec2 inner) const {
    if (!shares) return inner;
    int count = 0;
    ForEachPlaced([&](const RectTransform&) { ++count; });
    // Gaps lie only between children: 320 for 3 of them with spacing 10 gives 330 / 3 - 10 = 100.
    Along(inner) = (Along(inner) + spacing) / static_cast<float>(count) - spacing;
    return inner;
}

Vec2 ListLayout::SizeOf(const RectTransform& child, Vec2 room) const {
    Vec2 size = child.size;
    if (stretches) Across(size) = Across(room);
    if (shares) Along(size) = Along(room);
    size = child.ApplyRule(size, room);
    // The rule may have changed the length, but shares must stay equal. It still ran with the
    // share as its input, so the other side can suit it.
    if (shares) Along(size) = Along(room);
    return size;
}

Vec2 ListLayout::ContentSize(Vec2 room) const {
    const Vec2 each = RoomOfEach(WithoutPadding(room));
    Vec2 content;
    int count = 0;
    ForEachPlaced([&](const RectTransform& child) {
        Vec2 size = SizeOf(child, each);
        // The first child has no gap before it.
        Along(content) += Along(size) + (count++ ? spacing : 0);
        Across(content) = std::max(Across(content), Across(size));
    });
    return {content.x + padding.x + padding.z, content.y + padding.y + padding.w};
}

void ListLayout::Arrange(Vec2 room) const {
    const Vec2 each = RoomOfEach(WithoutPadding(room));
    Vec2 content = WithoutPadding(ContentSize(room));
    float passed = 0;
    ForEachPlaced([&](RectTransform& child) {
        Vec2 size = SizeOf(child, each);
        Vec2 block = content;
        // The list is aligned as a whole along its direction, but each child for itself across it.
        Across(block) = Across(size);
        Vec2 place = Align(block, room);
        // Reversed, the first child stands last: for two of 100 with spacing 10 the content is
        // 210, so they begin at 110 and 0.
        Along(place) += isReversed ? Along(content) - passed - Along(size) : passed;
        passed += Along(size) + spacing;
        Place(child, place, size);
    });
}
