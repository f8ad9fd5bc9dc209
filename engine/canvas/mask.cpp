#include "engine/canvas/mask.h"

#include "engine/canvas/canvas_parts.h"
#include "engine/canvas/scroll_view.h"
#include "engine/draw/screen.h"

COMPONENT(Mask, radius)

namespace {

constexpr float fading = 36;  // in units of the canvas

/// Where what a list shows has faded by half: within its edges where it goes on, else as far outside. At the
/// edge of the screen nobody expects to see more.
Rect HalfFaded(const ScrollView& list, const Rect& rect, float reach) {
    const float scale = list.object->Scale().x;
    const auto position = list.Position();
    const auto content = list.content->LocalRect();
    const float wide = list.isHorizontal ? content.width * scale - rect.width : 0,
                high = list.isVertical ? content.height * scale - rect.height : 0;
    const auto inset = [&](float hidden, bool endsOnScreen) {
        return (endsOnScreen ? std::clamp(hidden, 0.0f, reach) : 0) - reach / 2;
    };
    const float left = inset(wide * position.x, rect.xMin > 0),
                right = inset(wide * (1 - position.x), rect.XMax() < Screen::width),
                bottom = inset(high * position.y, rect.yMin > 0),
                top = inset(high * (1 - position.y), rect.YMax() < Screen::height);
    return {rect.xMin + left, rect.yMin + bottom, rect.width - left - right, rect.height - bottom - top};
}

}  // namespace

Mask::Mask() { CanvasParts::Of(*object).mask = this; }
Mask::~Mask() { CanvasParts::Of(*object).mask = nullptr; }

Clip Mask::Narrow(const Clip& clip, const Rect& rect) const {
    Clip narrowed = clip;
    narrowed.area = Common(clip.area, rect);
    const float scale = object->Scale().x;
    if (radius > 0) {
        narrowed.rounded = rect;
        narrowed.radius = radius * scale;
    } else if (const auto list = object->Get<ScrollView>(); list && list->content && clip.radius <= 0) {
        const auto edge = HalfFaded(*list, rect, fading * scale);
        narrowed.rounded = clip.radius < 0 ? Common(clip.rounded, edge) : edge;
        narrowed.radius = -fading * scale;  // which the shader takes for a soft edge
    }
    return narrowed;
}
