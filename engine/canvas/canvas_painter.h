#pragma once

#include "engine/canvas/quad_batch.h"
#include "engine/object/places.h"
#include "engine/text/glyph_atlas.h"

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
    Color tint;       // of the groups that it lies in
    Clip clip;

    /// Pixels in one of its units.
    float Scale() const { return GetAxes().scale.y; }

    /// A rectangle of the graphic as it is seen on the screen. The rest of the quad is in pixels.
    Quad Place(const Rect& part, Color color, float lean = 0) const {
        return Place(part, color, color, lean);
    }
    Quad Place(const Rect& part, Color top, Color bottom, float lean) const;
    Quad::Bytes ToBytes(Color color) const;  // with the tint
    void Add(const Quad& quad) { batch_.Add(quad); }
    void Add(const Quad& quad, const Shared<Texture>& picture) { batch_.Add(quad, picture); }

    /// Letters that are drawn for another scale are stretched. The pen is in the graphic's units.
    struct LetterStyle {
        Quad quad;  // with colours and clip
        float drawnScale;
        float outline = 0;
    };
    void AddLetter(const FontFile& file, std::uint32_t glyph, float size, Vec2 pen, const LetterStyle& style);

    /// Draws all canvases into the target in use.
    void DrawCanvases();

private:
    // What follows from the matrix; most graphics have the same.
    struct Axes {
        Vec3 x, y;
        Vec2 scale;
        Vec2 right, up;
    };
    const Axes& GetAxes() const;

    mutable Axes axes_;
    QuadBatch batch_;
    GlyphAtlas letters_;
    Shared<Texture> lettersTexture_;
};
