#pragma once

#include "engine/canvas/canvas_painter.h"
#include "engine/object/object.h"

/// Cuts off whatever below it lies outside its rectangle; nobody can touch that either.
class Mask : public Component {
public:
    Mask();
    ~Mask() override;

    float radius = 0;  // of the corners

    /// What is left of this part of the screen. The rectangle is that of the mask in pixels.
    Clip Narrow(const Clip& clip, const Rect& rect) const;
};
