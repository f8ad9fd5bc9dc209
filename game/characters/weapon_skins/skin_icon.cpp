/*
 * Paints a small picture of a skin by mixing its colours for each pixel, weighted by the red,
 * green and blue of the pattern's map. Errors in reading pass to the caller as exceptions.
 */
#include "game/characters/weapon_skins/skin_icon.h"

#include "engine/data/content_file.h"
#include "engine/data/text.h"
#include "game/data/game_data.h"
#include "game/weapons/weapon_skin.h"

/// Its red, green and blue are the shares of the three colours.
static Picture SharesIn(const std::string& patternMaterial) {
    constexpr int pixels = 128;
    const TextFile file(patternMaterial);
    for (const auto& line : file.lines) {
        const auto [name, value] = SplitField(line.text);
        if (name == "_Skin_Map")
            return Picture::Decode(ReadContent(std::string(value))).Scaled(pixels, pixels);
    }
    throw std::runtime_error(patternMaterial + " has no _Skin_Map");
}

Shared<Texture> PaintIcon(const WeaponSkinRecord& skin) {
    const auto colors = ReadSkinColors(skin.CO);
    auto picture = SharesIn(FindPattern(skin.SSTID)->material);
    // Four bytes make a pixel; the fourth is left as it was.
    for (std::size_t i = 0; i < picture.pixels.size(); i += 4) {
        auto* pixel = &picture.pixels[i];
        Vec3 paint;
        for (std::size_t k = 0; k < colors.size(); ++k)
            paint = paint + Vec3{colors[k].r, colors[k].g, colors[k].b} * static_cast<float>(pixel[k]);
        // The sum is taken before the bytes are overwritten. A pixel of 100, 50, 50 gives half of
        // the first colour and a quarter of each other; the 1 avoids dividing by zero, and black
        // stays black.
        const auto whole = static_cast<float>(std::max(pixel[0] + pixel[1] + pixel[2], 1));
        const float parts[] = {paint.x, paint.y, paint.z};
        for (int k = 0; k < 3; ++k)
            pixel[k] = static_cast<std::uint8_t>(std::clamp(parts[k] / whole, 0.f, 1.f) * 255);
    }
    return std::make_shared<Texture>(std::move(picture));
}
