/*
 * Works out how many columns fit into a room and sets equal cells from that number. ContentSize
 * and Arrange both ask ColumnsIn with the same room, so the measured size and the placed cells
 * agree. FillRows changes cellSize itself, which later calls then use.
 */
#include "engine/canvas/grid_layout.h"

COMPONENT(GridLayout, cellSize, spacing, columns, keepsColumns)

int GridLayout::ColumnsIn(Vec2 room) const {
    if (columns > 0) return columns;
    // The last column needs no spacing after it, so one is added to the room: 320 wide with cells
    // of 100 and spacing 10 gives 330 / 110 = 3.
    const float fitting = (WithoutPadding(room).x + spacing.x) / (cellSize.x + spacing.x);
    // The small addition keeps rounding from losing a column that just fits. The upper bound keeps
    // the cast valid for the endless width that FitContent may pass, and at least one column
    // prevents division by zero.
    return std::max(static_cast<int>(std::min(fitting + 0.001f, 1000.0f)), 1);
}

int GridLayout::FillRows(Vec2 leastSize) {
    // Must be set before ColumnsIn, which reads it.
    cellSize = leastSize;
    const Vec2 room{object->Get<RectTransform>()->LocalRect().width, 0};
    const int across = ColumnsIn(room);
    const float width = (WithoutPadding(room).x + spacing.x) / static_cast<float>(across) - spacing.x;
    // Both sides grow alike. For a width of 350, least cells of 100 and spacing 10, 3 columns get
    // 360 / 3 - 10 = 110 each, a factor of 1.1. Cells do not shrink, even if fixed columns are too
    // wide for the room.
    cellSize = leastSize * std::max(width / leastSize.x, 1.f);
    return across;
}

Vec2 GridLayout::SizeOf(int columns, int rows) const {
    return {static_cast<float>(columns) * (cellSize.x + spacing.x) - spacing.x,
            static_cast<float>(rows) * (cellSize.y + spacing.y) - spacing.y};
}

Vec2 GridLayout::ContentSize(Vec2 room) const {
    int count = 0;
    ForEachPlaced([&](const RectTransform&) { ++count; });
    if (count == 0) return {padding.x + padding.z, padding.y + padding.w};
    const int across = ColumnsIn(room);
    // Rows are rounded up: 7 children in 3 columns need 3.
    const Vec2 size = SizeOf(keepsColumns ? across : std::min(across, count), (count + across - 1) / across);
    return {size.x + padding.x + padding.z, size.y + padding.y + padding.w};
}

void GridLayout::Arrange(Vec2 room) const {
    const int across = ColumnsIn(room);
    int count = 0, index = 0;
    ForEachPlaced([&](const RectTransform&) { ++count; });
    const Vec2 block = WithoutPadding(ContentSize(room)), begin = Align(block, room);
    const int last = count % across;  // in an unfinished row
    // For 7 children in 3 columns of 100 with spacing 10, the last row holds 1; centred, it moves
    // by 0.5 * (320 - 100) = 110. A single short row needs no indent, as the block is then only as
    // wide as that row.
    const float indent =
        keepsColumns || last == 0 || count < across ? 0 : align.x * (block.x - SizeOf(last, 1).x);
    ForEachPlaced([&](RectTransform& child) {
        const auto column = static_cast<float>(index % across), row = static_cast<float>(index / across);
        const float left = begin.x + (index >= count - last ? indent : 0);
        Place(child, {left + column * (cellSize.x + spacing.x), begin.y + row * (cellSize.y + spacing.y)},
              cellSize);
        ++index;
    });
}
