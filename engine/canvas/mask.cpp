#include "engine/canvas/mask.h"

#include "engine/canvas/canvas_parts.h"

COMPONENT(Mask, radius)

Mask::Mask() { CanvasParts::Of(*object).mask = this; }
Mask::~Mask() { CanvasParts::Of(*object).mask = nullptr; }

Clip Mask::Narrow(const Clip& clip, const Rect& rect) const {
    Clip narrowed = clip;
    narrowed.area = Common(clip.area, rect);
    if (radius > 0) {
        narrowed.rounded = rect;
        narrowed.radius = radius * object->Scale().x;
    }
    return narrowed;
}
