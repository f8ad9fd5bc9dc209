#pragma once

#include "engine/data/record.h"

ENUM(Smoothing, None, Filter, Samples)  // of edges; several samples for each pixel look best

/// What drawing may cost. Devices differ widely; the player chooses.
struct RenderQuality {
    float renderScale = 1;  // of the world's picture; the interface is always sharp
    int shadowSize = 1024;  // pixels of the map of shadows; 0: none
    Smoothing smoothing = Smoothing::Samples;
    bool lightsPixels = true;     // of heroes; shadows then fall on everything, not just the ground
    float trianglesForPixel = 8;  // of a hero's height; he gets a simpler surface where that has enough

    static RenderQuality current;
    static const RenderQuality levels[4];  // from the cheapest
};
