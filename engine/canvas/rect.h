/*
 * Describes an upright rectangle by its lower left corner and its size, and works out the rest
 * from these.
 */
#pragma once

#include "engine/data/math.h"

/// A rectangle; y points up.
struct Rect {
    float xMin = 0, yMin = 0, width = 0, height = 0;

    float XMax() const { return xMin + width; }
    float YMax() const { return yMin + height; }
    Vec2 Center() const { return {xMin + width / 2, yMin + height / 2}; }
    // The upper and right edges are outside, so a point on the border of two neighbours belongs to
    // one of them.
    bool Contains(Vec2 point) const {
        return point.x >= xMin && point.x < XMax() && point.y >= yMin && point.y < YMax();
    }
    bool operator==(const Rect&) const = default;
};

/// What lies in both; empty when they do not touch.
constexpr Rect Common(Rect a, Rect b) {
    const float x = a.xMin > b.xMin ? a.xMin : b.xMin, y = a.yMin > b.yMin ? a.yMin : b.yMin;
    const float right = a.xMin + a.width < b.xMin + b.width ? a.xMin + a.width : b.xMin + b.width;
    const float top = a.yMin + a.height < b.yMin + b.height ? a.yMin + a.height : b.yMin + b.height;
    // 0 to 10 and 12 to 20 would give -2; the size becomes 0 instead.
    return {x, y, right > x ? right - x : 0, top > y ? top - y : 0};
}
