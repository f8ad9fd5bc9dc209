#pragma once

#include "engine/canvas/image.h"

/// A picture that fills its rectangle by being repeated so many times along x and y.
class TiledImage : public Image {
public:
    Vec2 tiling{1, 1};

    void Draw(CanvasPainter& painter) const override;
};
