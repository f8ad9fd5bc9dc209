/*
 * Turns graphics into quads and keeps the batch until something changes. Canvas::DrawAll hands
 * each graphic to Take, which either compares it with the last drawing or draws and remembers it.
 * HaveChanged runs the comparison and sets isOld_; DrawCanvases then fills the batch anew if
 * needed and draws it. Ask before each drawing: nothing else resets isOld_, so without the
 * question the batch would be built every time or go stale.
 */
#include "engine/canvas/canvas_painter.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/graphic.h"

namespace {

Vec4 ToCenterAndHalf(const Rect& rect) {
    return {rect.xMin + rect.width / 2, rect.yMin + rect.height / 2, rect.width / 2, rect.height / 2};
}

}  // namespace

// Keeps the result for the last matrix, as the roots are needed for every quad and letter. An axis
// of length 0 keeps its upright direction instead of dividing by 0.
const CanvasPainter::Axes& CanvasPainter::GetAxes() const {
    const auto &x = toScreen.x, &y = toScreen.y;
    if (axes_.x == x && axes_.y == y) return axes_;
    axes_ = {
        .x = x, .y = y, .scale = {std::hypot(x.x, x.y), std::hypot(y.x, y.y)}, .right = {1, 0}, .up = {0, 1}};
    if (axes_.scale.x > 0) axes_.right = Vec2{x.x, x.y} * (1 / axes_.scale.x);
    if (axes_.scale.y > 0) axes_.up = Vec2{y.x, y.y} * (1 / axes_.scale.y);
    return axes_;
}

Quad::Bytes CanvasPainter::ToBytes(Color color) const {
    const auto toByte = [](float level) {
        // The added half rounds to the nearest: a level of 0.5 gives 128.
        return static_cast<std::uint8_t>(std::clamp(level, 0.0f, 1.0f) * 255 + 0.5f);
    };
    return {toByte(color.r * tint.r), toByte(color.g * tint.g), toByte(color.b * tint.b),
            toByte(color.a * tint.a)};
}

Quad CanvasPainter::Place(const Rect& part, Color top, Color bottom, float lean) const {
    const auto& axes = GetAxes();
    const auto center = ToWorld(toScreen, {part.xMin + part.width / 2, part.yMin + part.height / 2, 0});
    Quad quad;
    quad.center = {center.x, center.y};
    quad.halfSize = Vec2{part.width / 2, part.height / 2} * axes.scale;
    quad.right = axes.right;
    // The lean in degrees shears the quad: up tips towards right while the bottom and top edges
    // keep their direction.
    quad.up = lean == 0 ? axes.up : axes.up + axes.right * std::tan(lean * 3.14159265f / 180);
    quad.topLeft = quad.topRight = ToBytes(top);
    quad.bottomLeft = quad.bottomRight = top == bottom ? quad.topLeft : ToBytes(bottom);
    quad.clip = {clip.area.xMin, clip.area.yMin, clip.area.XMax(), clip.area.YMax()};
    if (clip.radius != 0) quad.mask = ToCenterAndHalf(clip.rounded);
    quad.maskRadius = clip.radius;
    return quad;
}

void CanvasPainter::AddLetter(const FontFile& file, std::uint32_t glyph, float size, Vec2 pen,
                              const LetterStyle& style) {
    const float scale = Scale() / style.drawnScale;  // of the drawn letter
    const auto place = ToWorld(toScreen, {pen.x, pen.y, 0});
    // Letters that are neither stretched nor turned are set on whole pixels, with the fraction
    // drawn into their picture. All others are placed freely and use the picture for quarter 0.
    const bool isExact = scale == 1 && style.quad.right == Vec2{1, 0} && style.quad.up == Vec2{0, 1};
    // An x of 10.3 becomes 10.25, that is pixel 10 and quarter 1; 10.9 becomes 11 and quarter 0.
    const float left = std::floor(place.x * 4 + 0.5f) / 4;
    const int quarters = isExact ? static_cast<int>((left - std::floor(left)) * 4) : 0;
    const auto& drawn =
        letters_.atlas.Find(file, glyph, size * style.drawnScale, quarters, style.outline * style.drawnScale);
    // A glyph without a picture, such as a space, needs no quad.
    if (drawn.width == 0) return;

    auto& quad = batch_.Add(style.quad);
    // From the pen to the middle of the picture, in pixels of the drawn letter.
    const float x = drawn.left + drawn.width / 2.0f, y = drawn.top - drawn.height / 2.0f;
    if (isExact) {
        quad.center = {std::floor(left) + x, std::round(place.y) + y};
    } else {
        quad.center = {place.x + (quad.right.x * x + quad.up.x * y) * scale,
                       place.y + (quad.right.y * x + quad.up.y * y) * scale};
    }
    quad.halfSize = {drawn.width / 2.0f * scale, drawn.height / 2.0f * scale};
    quad.kind = Quad::Letter;
    const float top = drawn.y, bottom = top + drawn.height;
    quad.part = {static_cast<float>(drawn.x), bottom, static_cast<float>(drawn.x + drawn.width), top};
}

void CanvasPainter::Take(const Graphic& graphic, const GraphicPlace& place) {
    if (isLooking_) {
        // After the first difference no more graphics are compared, since the answer is settled.
        hasChanged_ = hasChanged_ || !drawn_.NextIs(graphic, place);
    } else {
        // The painter takes over the graphic's place first, because Place, ToBytes and AddLetter
        // read matrix, tint and clip from it.
        static_cast<GraphicPlace&>(*this) = place;
        graphic.Draw(*this);
        drawn_.Add(graphic, place);
    }
}

bool CanvasPainter::HasChanged() {
    // In another graphics context the picture has to be built again, whatever the graphics look
    // like.
    if (std::exchange(context_, Gpu::Context()) != Gpu::Context()) return true;
    hasChanged_ = false;
    isLooking_ = true;
    Canvas::DrawAll(*this);
    isLooking_ = false;
    // Restart comes first so that it runs in any case; otherwise the next comparison would begin
    // in the middle of the list.
    return !drawn_.Restart() || hasChanged_;
}

void CanvasPainter::DrawAnew() {
    // When the store of letters has begun anew meanwhile, the places of the first ones are wrong.
    for (int edition = -1, tries = 2; edition != letters_.atlas.Edition() && tries > 0; --tries) {
        // Read before drawing, so that a store which begins anew during DrawAll fails the loop's
        // test and causes a second pass, the last one.
        edition = letters_.atlas.Edition();
        batch_.Clear();
        drawn_.Clear();
        Canvas::DrawAll(*this);
    }
}

void CanvasPainter::DrawCanvases() {
    if (isOld_) DrawAnew();
    batch_.Draw(*letters_.Picture());
}
