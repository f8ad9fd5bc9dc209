#pragma once

#include "engine/canvas/graphic.h"
#include "engine/draw/texture.h"

/// A picture in a leaning frame, which cuts it. The picture itself leans the other way, so that what it shows
/// stands upright.
class LeaningPicture : public Graphic {
public:
    Shared<Texture> sprite;

    void Draw(CanvasPainter& painter) const override;
    bool ShowsOnlyFields() const override { return true; }

private:
    float lean = 0;  // degrees
    float radius = 0;
};
