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
    void Begin(int columns) {
        if (column_ > 0 && columns != columns_) EndRow();
        columns_ = columns;
    }
    void Add(Vec2 size, float spacing) {
        height_ = size.y;
        extent = height_ - next.y;
        next.x += size.x + spacing;
        if (++column_ >= columns_) EndRow();
    }
    int Column() const { return column_; }

private:
    void EndRow() {
        next = {left, next.y - height_ - lineHeight};
        column_ = 0;
    }

    int columns_ = 1;
    int column_ = 0;
    float height_ = 0;
};
