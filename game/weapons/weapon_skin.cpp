/*
 * Turns a skin record into a painted material and back. PaintSkin reads the record's texts into
 * shader values, and LookOf writes those values out again as texts, so the two must agree on the
 * property names and on the order of the colours. The pattern's picture goes in as a separate
 * argument, and LookOf leaves it out.
 */
#include "game/weapons/weapon_skin.h"

#include "engine/data/json.h"
#include "engine/data/lookup.h"
#include "game/common/common_utils.h"
#include "game/data/game_data.h"

namespace {

// The material takes four numbers; the last two stay 0, and WritePair drops them again.
Vec4 ReadPair(const std::string& text, const char* tag) {
    const Vec2 pair = CommonUtils::ParseStringToVector2(text, tag);
    return {pair.x, pair.y, 0, 0};
}

std::string WritePair(Vec4 pair) { return CommonUtils::ParseVector2ToString({pair.x, pair.y}); }

}  // namespace

Shared<WeaponSkinTextureData> FindPattern(std::int64_t id) { return Lookup(GameData::WeaponSkinDatas, id); }

Shared<Texture> PatternPicture(const std::string& material) {
    return Material::Load(material)->GetTexture("_Skin_Map");
}

std::array<Color, 3> ReadSkinColors(const std::string& text) {
    const auto colors = FromJson<std::vector<std::string>>(text);
    return {CommonUtils::ParseStringToColor(colors.at(0), "Weapon Skin - R Color"),
            CommonUtils::ParseStringToColor(colors.at(1), "Weapon Skin - G Color"),
            CommonUtils::ParseStringToColor(colors.at(2), "Weapon Skin - B Color")};
}

Shared<Material> PaintSkin(const Material& original, const WeaponSkinRecord& skin,
                           const Shared<Texture>& pattern) {
    const auto [red, green, blue] = ReadSkinColors(skin.CO);
    std::string rotation = skin.RO;  // a number, or a text that holds one
    // A rotation of 45 reads the same with or without quotes around it.
    std::erase(rotation, '"');

    // Other weapons may use the original, so only the copy is painted.
    const auto paint = Share(Material(original));
    paint->Set("_R_Color_Skin", red);
    paint->Set("_G_Color_Skin", green);
    paint->Set("_B_Color_Skin", blue);
    paint->Set("_Tiling_Skin", ReadPair(skin.TI, "Weapon Skin - Tilling Parse"));
    paint->Set("_Offset_Skin", ReadPair(skin.OF, "Weapon Skin - OffSet Parse"));
    paint->Set("_Rotation", CommonUtils::ParseFloat(rotation));
    paint->Set("_Skin_Map", pattern);
    return paint;
}

WeaponSkinRecord LookOf(const Material& paint) {
    std::vector<std::string> colors;
    // Red, green, blue: ReadSkinColors takes them by position.
    for (const auto* channel : {"_R_Color_Skin", "_G_Color_Skin", "_B_Color_Skin"})
        colors.push_back(CommonUtils::ParseColorToString(paint.GetColor(channel)));
    return {.CO = ToJson(colors),
            .TI = WritePair(paint.GetVec4("_Tiling_Skin")),
            .OF = WritePair(paint.GetVec4("_Offset_Skin")),
            .RO = CommonUtils::FormatFloat(paint.GetFloat("_Rotation"))};
}
