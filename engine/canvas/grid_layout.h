#pragma once

#include "engine/canvas/layout.h"

/// Places children in rows of equal cells, from left to right, then down.
class GridLayout : public Layout {
public:
    Vec2 cellSize{100, 100};
    Vec2 spacing;
    int columns = 0;            // 0: as many as fit
    bool keepsColumns = false;  // or an unfinished row is aligned for itself

    /// Cells of at least this size fill the rows. Returns how many stand in one.
    int FillRows(Vec2 leastSize);

    Vec2 ContentSize(Vec2 room) const override;
    void Arrange(Vec2 room) const override;

private:
    int ColumnsIn(Vec2 room) const;
    Vec2 SizeOf(int columns, int rows) const;
};
