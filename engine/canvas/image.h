#pragma once

#include "engine/canvas/graphic.h"
#include "engine/draw/texture.h"

ENUM(ImageFit, Stretch, Contain, Cover, Slice, Tile)
ENUM(ImageFill, Horizontal, Vertical, Radial)

/// A picture, tinted with its colour; without one a plain rectangle.
class Image : public Graphic {
public:
    Shared<Texture> sprite;
    ImageFit fit = ImageFit::Stretch;
    Vec4 border;       // left, bottom, right, top: what Slice does not stretch, in pixels of the picture
    float radius = 0;  // of the corners

    float fillAmount = 1;  // the part that is seen
    ImageFill fillMethod = ImageFill::Horizontal;
    float fillOrigin = 0;  // 0 left, below or at the top, 1 the other end; Radial goes round from there
    bool isClockwise = true;

    /// Gives the rectangle the size of the picture.
    void SetNativeSize();

    void Draw(CanvasPainter& painter) const override;
    bool ShowsOnlyFields() const override { return true; }
    Vec2 PreferredSize(float width) const override;

private:
    void DrawSlices(CanvasPainter& painter) const;
};
