#pragma once

#include "engine/canvas/graphic.h"
#include "engine/canvas/quad_batch.h"

/// The colours of a moulded piece. What is clear is not there.
struct Paint {
    Color rim{0, 0, 0, 0}, top, bottom, lip{0, 0, 0, 0};
    bool operator==(const Paint&) const = default;
};

struct Shadow {
    float drop = 0;  // below the shape
    float blur = 0;
    Color color{0, 0, 0, 0};
    bool operator==(const Shadow&) const = default;
};

/// A rectangle with round corners, a gradient, a rim, a lip below it and a shadow. Its colour tints all of
/// it.
class Shape : public Graphic {
public:
    Paint paint;
    float radius = 0;
    Vec4 corners{1, 1, 1, 1};  // parts of the radius: top left, top right, bottom right, bottom left
    float lean = 0;            // degrees; the top goes to the right
    float rim = 0;             // its width
    float shine = 0;           // moves the inside of the rim down, or up when negative
    float lip = 0;             // its height
    Shadow shadow;

    void Draw(CanvasPainter& painter) const override;
    bool ShowsOnlyFields() const override { return true; }
};
