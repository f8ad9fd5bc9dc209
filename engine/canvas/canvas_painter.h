#pragma once

#include "engine/canvas/rect.h"
#include "engine/object/places.h"

/// The part of the screen where a graphic may be seen, in pixels.
struct Clip {
    Rect area;
    Rect rounded;  // the innermost mask with round corners, when the radius is not 0
    float radius = 0;
    bool operator==(const Clip&) const = default;
};

/// Draws the graphics of all canvases, from back to front.
class CanvasPainter {
public:
    // Of the graphic that is being drawn.
    Matrix toScreen;  // from its own units to pixels; y points up
    Rect rect;        // around its pivot
    float alpha = 1;  // of the groups that it lies in
    Clip clip;
};
