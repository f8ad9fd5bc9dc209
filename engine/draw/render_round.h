#pragma once

#include "engine/draw/renderer.h"

/// Draws several views. What they show is gathered first, so that the driver gets its data at once.
class RenderRound {
public:
    /// Begins. The sun throws shadows near this view.
    explicit RenderRound(const View& eye);

    /// Gathers what the view sees of these layers; it will be drawn into a picture of this size.
    void Add(const View& view, Vec2 size, DrawLayers layers);

    /// After the last Add.
    void Upload();
    /// Draws a view into the target in use; they count from 0 in the order of Add.
    void Draw(int view, bool hasSky);

private:
    bool hasShadow_;
    int count_ = 1;
};
