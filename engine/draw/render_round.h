#pragma once

#include "engine/draw/renderer.h"

/// Draws several views. What they show is gathered first, so that the driver gets its data at once.
class RenderRound {
public:
    struct Eye {
        View view;
        Vec2 size;  // of the picture
        DrawLayers layers;
        bool seesShadows = true;
    };

    /// Begins. The sun over this one throws shadows near it.
    explicit RenderRound(const Eye& eye);

    /// Gathers what it sees; the result goes to Draw.
    int Add(const Eye& eye);

    /// After the last Add.
    void Upload();
    /// Draws what it sees into the target in use.
    void Draw(int eye, bool hasSky);

private:
    const class Sun* shadowSun_;
    int count_ = 1;  // the first one is the sun
};
