#include "engine/canvas/canvas_painter.h"

#include "engine/canvas/canvas.h"

namespace {

Quad::Bytes ToBytes(Color color) {
    const auto toByte = [](float level) {
        return static_cast<std::uint8_t>(std::clamp(level, 0.0f, 1.0f) * 255 + 0.5f);
    };
    return {toByte(color.r), toByte(color.g), toByte(color.b), toByte(color.a)};
}

Vec4 ToCenterAndHalf(const Rect& rect) {
    return {rect.xMin + rect.width / 2, rect.yMin + rect.height / 2, rect.width / 2, rect.height / 2};
}

}  // namespace

float CanvasPainter::Scale() const { return std::hypot(toScreen.y.x, toScreen.y.y); }

Quad CanvasPainter::Place(const Rect& part, const Gradient& colors, float lean) const {
    const auto center = ToWorld(toScreen, {part.xMin + part.width / 2, part.yMin + part.height / 2, 0});
    const float width = std::hypot(toScreen.x.x, toScreen.x.y), height = Scale();
    Quad quad;
    quad.center = {center.x, center.y};
    quad.halfSize = {part.width / 2 * width, part.height / 2 * height};
    if (width > 0 && height > 0) {
        const float tilt = lean == 0 ? 0 : std::tan(lean * 3.14159265f / 180);
        quad.right = {toScreen.x.x / width, toScreen.x.y / width};
        quad.up = {toScreen.y.x / height + quad.right.x * tilt, toScreen.y.y / height + quad.right.y * tilt};
    }
    quad.topLeft = ToBytes(colors.topLeft * tint);
    quad.topRight = ToBytes(colors.topRight * tint);
    quad.bottomLeft = ToBytes(colors.bottomLeft * tint);
    quad.bottomRight = ToBytes(colors.bottomRight * tint);
    quad.clip = {clip.area.xMin, clip.area.yMin, clip.area.XMax(), clip.area.YMax()};
    quad.mask = clip.radius > 0 ? ToCenterAndHalf(clip.rounded) : Vec4{0, 0, 1e5f, 1e5f};
    quad.maskRadius = clip.radius;
    return quad;
}

void CanvasPainter::AddLetter(const FontFile& file, std::uint32_t glyph, float size, Vec2 pen,
                              const LetterStyle& style) {
    const float scale = Scale() / style.drawnScale;  // of the drawn letter
    const auto place = ToWorld(toScreen, {pen.x, pen.y, 0});
    const bool isExact = scale == 1 && style.quad.right == Vec2{1, 0} && style.quad.up == Vec2{0, 1};
    const float left = std::floor(place.x * 4 + 0.5f) / 4;
    const int quarters = isExact ? static_cast<int>((left - std::floor(left)) * 4) : 0;
    const auto& drawn =
        letters_.Find(file, glyph, size * style.drawnScale, quarters, style.outline * style.drawnScale);
    if (drawn.width == 0) return;

    auto quad = style.quad;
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
    batch_.Add(quad);
}

void CanvasPainter::DrawCanvases() {
    // When the store of letters has begun anew meanwhile, the places of the first ones are wrong.
    for (int edition = -1, tries = 2; edition != letters_.Edition() && tries > 0; --tries) {
        edition = letters_.Edition();
        batch_.Clear();
        Canvas::DrawAll(*this);
    }
    const auto [begin, end] = letters_.TakeChanges();
    if (!lettersTexture_ || lettersTexture_->Height() != letters_.Height()) {
        lettersTexture_ = Texture::OfBytes(GlyphAtlas::width, letters_.Height());
        lettersTexture_->Write(0, 0, GlyphAtlas::width, letters_.Height(), letters_.Row(0));
    } else if (begin < end) {
        lettersTexture_->Write(0, begin, GlyphAtlas::width, end - begin, letters_.Row(begin));
    }
    batch_.Draw(*lettersTexture_);
}
