/*
 * Divides the vertical tiling by the screen's aspect relative to defaultAspect when enabled: at
 * twice that aspect, 2.5 becomes 1.25.
 */
#include "game/devtools/scale_tiling_follow_screen_aspect.h"

#include "engine/draw/screen.h"

COMPONENT(ScaleTilingFollowScreenAspect, image, tilingBase, defaultAspect)

void ScaleTilingFollowScreenAspect::OnEnabled() {
    const float aspect = Screen::width / Screen::height;
    image->tiling = {tilingBase.x, tilingBase.y / (aspect / defaultAspect)};
}
