#pragma once

#include "engine/draw/program.h"

/// Draws the program in use over the whole target, before or behind everything else.
void FillTarget(const DrawState& state);

/// How a finished picture is drawn into the target in use.
struct ScreenEffect {
    bool smoothsEdges = false;
    float lensDistortion = 0;
    Vec2 blur;  // pixels between two samples

    void Draw(Texture& picture) const;
};
