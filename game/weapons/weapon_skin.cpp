#include "game/weapons/weapon_skin.h"

#include "engine/data/json.h"
#include "game/common/common_utils.h"
#include "game/data/item_records.h"

namespace {

Vec4 ReadPair(const std::string& text, const char* tag) {
    const Vec2 pair = CommonUtils::ParseStringToVector2(text, tag);
    return {pair.x, pair.y, 0, 0};
}

}  // namespace

Shared<Material> PaintSkin(const Material& original, const Data16& skin, const std::string& pattern) {
    const auto colors = FromJson<std::vector<std::string>>(skin.CO);
    const auto color = [&](int index, const char* tag) {
        return CommonUtils::ParseStringToColor(colors.at(index), tag);
    };
    std::string rotation = skin.RO;  // a number, or a text that holds one
    std::erase(rotation, '"');

    const auto paint = Share(Material(original));
    paint->Set("_R_Color_Skin", color(0, "Weapon Skin - R Color"));
    paint->Set("_G_Color_Skin", color(1, "Weapon Skin - G Color"));
    paint->Set("_B_Color_Skin", color(2, "Weapon Skin - B Color"));
    paint->Set("_Tiling_Skin", ReadPair(skin.TI, "Weapon Skin - Tilling Parse"));
    paint->Set("_Offset_Skin", ReadPair(skin.OF, "Weapon Skin - OffSet Parse"));
    paint->Set("_Rotation", CommonUtils::ParseFloat(rotation));
    paint->Set("_Skin_Map", Texture::Load(pattern));
    return paint;
}
