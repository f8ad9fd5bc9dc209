/*
 * Measures the content of an object, its layout before its graphic, and takes over the sides that
 * are to fit.
 */
#include "engine/canvas/fit_content.h"

#include <limits>

#include "engine/canvas/graphic.h"
#include "engine/canvas/layout.h"

COMPONENT(FitContent, width, height, maxWidth)

Vec2 FitContent::Change(Vec2 size, Vec2) const {
    const auto& parts = CanvasParts::Of(*object);
    Vec2 room = size;
    // Without a limit the width is practically endless, so no text has to break. If the width is
    // not fitted, the present one decides the height.
    if (width) room.x = maxWidth > 0 ? maxWidth : std::numeric_limits<float>::max();
    Vec2 content;
    if (parts.layout) {
        content = parts.layout->ContentSize(room);
    } else if (parts.graphic) {
        content = parts.graphic->PreferredSize(room.x);
    }
    return {width ? content.x : size.x, height ? content.y : size.y};
}
