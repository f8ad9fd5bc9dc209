#pragma once

#include "engine/canvas/canvas_painter.h"
#include "engine/object/object.h"

/// The base of everything that is seen on a canvas, at most one on an object. Later siblings lie above
/// earlier ones, children above their parents.
class Graphic : public Component {
public:
    Graphic();
    ~Graphic() override;

    Color color;
    bool isTouchTarget = true;  // touches stop here; whoever is here or above and handles them gets them

    /// Draws itself around its pivot, in its own units.
    virtual void Draw(CanvasPainter& painter) const = 0;

    /// Whether it stays as it was drawn while its fields and its place stay the same. All others are drawn
    /// anew in each frame.
    virtual bool ShowsOnlyFields() const { return false; }

    /// The size that suits what it shows, when it may be this wide.
    virtual Vec2 PreferredSize(float /*width*/) const { return {}; }
};
