#pragma once

#include "engine/draw/program.h"

/// Draws the program in use over the whole target, before or behind everything else.
void FillTarget(const DrawState& state);

/// How a finished picture is drawn into the target in use.
struct ScreenEffect {
    bool smoothsEdges = false;
    float lensDistortion = 0;
    float greyness = 0;  // 1: no colour is left

    // Of what is farther away; needs the depths of the picture and the view that drew it.
    Vec2 blur;  // between two samples
    float sharpUntil = 0;
    float nearest = 0, farthest = 0;

    void Draw(Texture& picture, Texture* depths = nullptr) const;
};
