/*
 * Lays out a text again only when the text or font changes, and turns its letters into quads in
 * the world at each Draw. The layout has size 1, so font size, place and colour can change without
 * a new one. One set of letters, one material and one buffer of corners serve all world texts;
 * Draw empties the buffer, adds the outlines, then the letters, and copies all of it into the
 * list.
 */
#include "engine/canvas/world_text.h"

#include "engine/canvas/letters.h"
#include "engine/draw/quads.h"

COMPONENT(WorldText, text, font, fontSize, color, material, align, facesCamera)

namespace {

constexpr float drawnSize = 48;  // pixels; the world stretches them

// The letters of all texts in the world lie in one picture, so that they are drawn together.
Material LetterMaterial() {
    Material letters;
    letters.switches = "LETTERS";
    letters.state = {.blend = Blend::Over, .hide = Hide::Nothing, .writesDepth = false};
    letters.queue = 20;
    return letters;
}

}  // namespace

void WorldText::LayOut() {
    if (laidText_ == text && laidFont_ == font) return;
    laidText_ = text;
    laidFont_ = font;
    // Kept as a field, because Draw looks up each glyph's style in its stretches.
    rich_ = RichText(text);
    layout_ = TextLayout(rich_, {.font = &Font::Named(font), .size = 1});
}

void WorldText::Draw(DrawList& list) {
    if (text.empty()) return;
    static Letters letters;
    static Material letterMaterial = LetterMaterial();
    LayOut();
    const auto& place = object->ToWorld();
    // Facing the camera takes only the directions from the view; the lengths of the object's own
    // axes keep its scale.
    const Vec3 right = (facesCamera ? list.view.right * Length(place.x) : place.x) * fontSize;
    const Vec3 up = (facesCamera ? list.view.up * Length(place.y) : place.y) * fontSize;

    static std::vector<DrawList::Corner> corners;
    corners.clear();
    const auto add = [&](float outline, const Color* all) {
        for (const auto& line : layout_.lines) {
            const float free = align == TextAlign::Left ? 0 : align == TextAlign::Center ? 0.5f : 1;
            for (auto i = line.begin; i < line.end; ++i) {
                const auto& glyph = layout_.glyphs[i];
                if (!glyph.file) continue;
                const auto& drawn =
                    letters.atlas.Find(*glyph.file, glyph.index, drawnSize * glyph.size, 0, outline);
                const auto& style = rich_.stretches[glyph.stretch].style;
                const auto bytes = Quads::ToBytes(all ? *all : style.color.value_or(color));
                // The atlas measures in pixels at size 48, the layout in font sizes: 12 pixels are
                // 0.25.
                const float left = glyph.x - line.width * free + static_cast<float>(drawn.left) / drawnSize;
                const float top = glyph.y + layout_.height / 2 + static_cast<float>(drawn.top) / drawnSize;
                for (int corner = 0; corner < 4; ++corner) {
                    // Corners 0 to 3 are top left, top right, bottom left and bottom right.
                    const auto x = static_cast<float>(corner % 2 * drawn.width);
                    const auto y = static_cast<float>(corner / 2 * drawn.height);
                    corners.push_back(
                        {place.origin + right * (left + x / drawnSize) + up * (top - y / drawnSize),
                         {static_cast<float>(drawn.x) + x, static_cast<float>(drawn.y) + y},
                         bytes});
                }
            }
        }
    };
    // An outline of 2 at size 32 becomes 3 pixels at 48.
    if (material.outline > 0) add(material.outline / 32 * drawnSize, &material.outlineColor);
    add(0, nullptr);
    const auto& picture = letters.Picture();
    letterMaterial.Set("_MainTex", picture);
    // The corners carry pixels, and this scale makes them shares of the picture: with a width of
    // 1024, pixel 512 becomes 0.5. The size is read after both passes have looked up their
    // letters.
    letterMaterial.Set("_MainTex_ST", Vec4{1 / picture->Size().x, 1 / picture->Size().y});
    std::ranges::copy(corners,
                      list.AddQuads(letterMaterial, static_cast<int>(corners.size() / 4), place.origin));
}
