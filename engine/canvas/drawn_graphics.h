#pragma once

#include "engine/canvas/rect.h"
#include "engine/object/places.h"

class Graphic;

/// The part of the screen where a graphic may be seen, in pixels.
struct Clip {
    Rect area;
    Rect rounded;      // the innermost mask with round corners or soft edges
    float radius = 0;  // of the corners; below 0: over how many pixels the edges fade
    bool operator==(const Clip&) const = default;
};

/// Where a graphic lies, and what it takes over from those above it.
struct GraphicPlace {
    Matrix toScreen;  // from its own units to pixels; y points up
    Rect rect;        // around its pivot
    Color tint;       // of the groups that it lies in
    Clip clip;
    bool operator==(const GraphicPlace&) const = default;
};

/// What all graphics looked like when they were drawn last, in their order.
class DrawnGraphics {
public:
    void Clear();
    void Add(const Graphic& graphic, const GraphicPlace& place);

    /// Whether the next one is this graphic, and would be drawn as it was.
    bool NextIs(const Graphic& graphic, const GraphicPlace& place);
    /// Whether all came again; the next one is the first one then.
    bool Restart();

private:
    struct Drawn {
        GraphicPlace place;
        std::size_t fields;  // where its bytes begin
    };
    std::vector<Drawn> all_;
    std::vector<std::byte> fields_;
    std::size_t next_ = 0;
};
