#pragma once

#include "engine/data/record.h"

/// What drawing may cost. Devices differ widely; the player chooses.
struct RenderQuality {
    float renderScale = 1;  // of the world's picture; the interface is always sharp
    int shadowSize = 2048;  // pixels of the shadow map; 0: no shadows
    bool smoothsEdges = true;

    static RenderQuality current;
};
