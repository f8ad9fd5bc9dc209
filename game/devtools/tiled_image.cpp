#include "game/devtools/tiled_image.h"

COMPONENT(TiledImage, tiling)

void TiledImage::Draw(CanvasPainter& painter) const {
    auto quad = painter.Place(painter.rect, color);
    quad.part = {0, tiling.y, tiling.x, 0};
    quad.isTiled = true;
    painter.Add(quad, sprite);
}
