#pragma once

#include "engine/draw/renderer.h"

/// Shows the sun's shadow on a round piece of ground that another camera has drawn.
class GroundShadow : public Renderer {
public:
    float radius = 1;
    Color color{0.12f, 0.1f, 0.3f, 0.5f};

    void Draw(DrawList& list) override;

private:
    Material material_;
};
