#pragma once

#include "engine/draw/renderer.h"

/// A band through points in the world.
class LineRenderer : public Renderer {
public:
    Shared<Texture> texture;  // lies along the whole line
    bool shines = false;
    float startWidth = 0.1f, endWidth = 0.1f;
    float widest = 0;  // for each metre from the eye, so that what flies past it hides nothing; 0: no limit
    Color startColor, endColor;
    std::vector<Vec3> points;

    void Draw(DrawList& list) override;
};
