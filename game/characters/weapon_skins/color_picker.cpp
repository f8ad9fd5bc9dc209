/*
 * Keeps one colour in two forms, RGBA and HSV, and tells listeners when it changes. A new colour
 * or a single channel comes in, the other form is worked out from it, and Change stores both
 * before it recolours the swatches and raises the events.
 */
#include "game/characters/weapon_skins/color_picker.h"

COMPONENT(ColorPicker, color, swatches)

namespace {

Vec3 ToHsv(Color color, Vec3 before) {
    const float most = std::max({color.r, color.g, color.b}), least = std::min({color.r, color.g, color.b});
    const float span = most - least;
    // Grey has no hue and black no saturation either, so these are taken from before. A slider for
    // them then keeps its place.
    if (span <= 0) return {before.x, most > 0 ? 0 : before.y, most};
    // The hue is counted in sixths of the circle. For magenta (1, 0, 1) red wins the tie: (0 - 1)
    // / 1 + 6 = 5, a hue of 5/6.
    const float side = most == color.r   ? (color.g - color.b) / span + (color.g < color.b ? 6.f : 0.f)
                       : most == color.g ? (color.b - color.r) / span + 2
                                         : (color.r - color.g) / span + 4;
    return {side / 6, span / most, most};
}

}  // namespace

Color ColorPicker::ToColor(Vec3 hsv, float alpha) {
    const auto channel = [&](float turn) {
        const float side = std::fmod(turn + hsv.x * 6, 6.f);
        // For hue 0 with full saturation and value, red has side 5, which clamps to 0 and gives 1;
        // green has side 3 and blue side 1, which both give 0.
        return hsv.z * (1 - hsv.y * std::clamp(std::min(side, 4 - side), 0.f, 1.f));
    };
    return {channel(5), channel(3), channel(1), alpha};
}

void ColorPicker::SetCurrentColor(Color newColor) {
    if (newColor != color) Change(newColor, ToHsv(newColor, hsv));
}

void ColorPicker::AssignColor(ColorChannel channel, float value) {
    if (channel >= ColorChannel::Hue) {
        constexpr float Vec3::*parts[] = {&Vec3::x, &Vec3::y, &Vec3::z};
        auto changed = hsv;
        changed.*parts[static_cast<int>(channel) - static_cast<int>(ColorChannel::Hue)] = value;
        if (changed == hsv) return;
        constexpr float faint = 0.05f;  // nobody would see the hue of white, grey or black
        if (channel == ColorChannel::Hue && changed.y * changed.z < faint) changed.y = changed.z = 1;
        if (channel == ColorChannel::Saturation && changed.z < faint) changed.z = seenOnRings;
        Change(ToColor(changed, color.a), changed);
    } else {
        constexpr float Color::*parts[] = {&Color::r, &Color::g, &Color::b, &Color::a};
        auto changed = color;
        changed.*parts[static_cast<int>(channel)] = value;
        SetCurrentColor(changed);
    }
}

void ColorPicker::Change(Color newColor, Vec3 newHsv) {
    color = newColor;
    hsv = newHsv;
    ShowColor();
    onColorChanged(color);
    onHSVChanged(hsv);
}

void ColorPicker::ShowColor() const {
    for (const auto& swatch : swatches) swatch->color = color;
}
