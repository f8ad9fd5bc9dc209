#pragma once

#include "engine/data/math.h"

/// Lays out cards row by row, from the top left.
struct CardRows {
    float left = 0;
    float lineHeight = 0;  // between rows
    Vec2 next{};           // where the next card goes
    float extent = 0;      // how far down the cards reach

    CardRows(float left, float top, float lineHeight)
        : left(left), lineHeight(lineHeight), next{left, -top} {}

    /// Before a card of which so many stand in a row. Others do not stand beside it.
    void Begin(int newColumns) {
        if (column > 0 && newColumns != columns) EndRow();
        columns = newColumns;
    }
    void Add(Vec2 size, float spacing) {
        height = size.y;
        extent = height - next.y;
        next.x += size.x + spacing;
        if (++column >= columns) EndRow();
    }
    int Column() const { return column; }

private:
    void EndRow() {
        next = {left, next.y - height - lineHeight};
        column = 0;
    }

    int columns = 1;
    int column = 0;
    float height = 0;
};
