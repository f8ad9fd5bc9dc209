#pragma once

#include "engine/canvas/drawn_graphics.h"
#include "engine/canvas/letters.h"
#include "engine/canvas/quad_batch.h"

/// Draws the graphics of all canvases, from back to front. Its place is that of the graphic being drawn.
class CanvasPainter : public GraphicPlace {
public:
    /// Pixels in one of its units.
    float Scale() const { return GetAxes().scale.y; }

    /// A rectangle of the graphic as it is seen on the screen. The rest of the quad is in pixels.
    Quad Place(const Rect& part, Color color, float lean = 0) const {
        return Place(part, color, color, lean);
    }
    Quad Place(const Rect& part, Color top, Color bottom, float lean) const;
    Quad::Bytes ToBytes(Color color) const;  // with the tint
    void Add(const Quad& quad) {
        if (quad.IsSeen()) batch_.Add(quad);
    }
    void Add(const Quad& quad, const Shared<Texture>& picture) {
        if (quad.IsSeen()) batch_.Add(quad, picture);
    }

    /// Letters that are drawn for another scale are stretched. The pen is in the graphic's units.
    struct LetterStyle {
        Quad quad;  // with colours and clip
        float drawnScale;
        float outline = 0;
    };
    void AddLetter(const FontFile& file, std::uint32_t glyph, float size, Vec2 pen, const LetterStyle& style);

    /// Draws all canvases into the target in use. As long as nothing changes in them, the graphics card does
    /// that from memory.
    void DrawCanvases();
    bool HaveChanged() { return isOld_ = HasChanged(); }

    /// The canvases show it their graphics here.
    void Take(const Graphic& graphic, const GraphicPlace& place);

private:
    bool HasChanged();
    void DrawAnew();
    // What follows from the matrix; most graphics have the same.
    struct Axes {
        Vec3 x, y;
        Vec2 scale;
        Vec2 right, up;
    };
    const Axes& GetAxes() const;

    mutable Axes axes_;
    DrawnGraphics drawn_;
    bool isLooking_ = false;  // for changes, without drawing
    bool hasChanged_ = false;
    bool isOld_ = true;
    int context_ = 0;
    QuadBatch batch_;
    Letters letters_;
};
