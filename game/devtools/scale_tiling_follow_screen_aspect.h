#pragma once

#include "game/devtools/tiled_image.h"

/// Keeps the proportions of a pattern that was drawn for one shape of screen.
class ScaleTilingFollowScreenAspect : public Component {
public:
    Ref<TiledImage> image;
    Vec2 tilingBase{2.5f, 2.5f};
    float defaultAspect = 16 / 9.f;  // of the screen that the tiling was made for

private:
    void OnEnabled() override;
};
