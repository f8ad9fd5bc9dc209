#pragma once

#include "engine/draw/renderer.h"

ENUM(SpriteMode, Simple, Sliced, Tiled)

/// A flat picture in the world that looks along its object's forward axis, like a page: it is read from
/// behind.
class SpriteRenderer : public Renderer {
public:
    Shared<Texture> texture;
    Color color;
    SpriteMode mode = SpriteMode::Simple;
    Vec2 size;             // in the world; sliced and tiled ones only
    Vec4 border;           // left, bottom, right, top in pixels: corners keep their size when it is sliced
    int sortingOrder = 0;  // a higher one is drawn later
    bool facesCamera = false;

    static constexpr float pixelsPerUnit = 100;

    /// What is drawn, in its object's measure.
    Vec2 DrawnSize() const;

    void Draw(DrawList& list) override;
};
