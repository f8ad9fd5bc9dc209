#pragma once

#include "engine/draw/renderer.h"

/// A band through points in the world.
class LineRenderer : public Renderer {
public:
    Shared<Texture> texture;  // lies along the whole line
    bool shines = false;
    float startWidth = 0.1f, endWidth = 0.1f;
    Color startColor, endColor;
    std::vector<Vec3> points;

    void Draw(DrawList& list) override;
};
