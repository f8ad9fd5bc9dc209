/*
 * Fills the corners of rectangles and strips for a DrawList, and keeps the materials they are
 * drawn with. Corners run upper left, upper right, lower left, lower right, in Set as in SetStrip.
 */
#include "engine/draw/quads.h"

#include <map>

const Shared<Material>& Quads::MaterialFor(const Shared<Texture>& texture, bool liesOnSurface) {
    // Keyed by owner, not address, so a new texture at an old one's address gets its own entry.
    static std::map<std::weak_ptr<Texture>, Shared<Material>, std::owner_less<>> onSurfaces, others;
    auto& materials = liesOnSurface ? onSurfaces : others;
    auto& material = materials[texture ? texture : Texture::White()];
    if (!material) {
        // The entry just added has no material yet; sparing it keeps the reference above valid.
        std::erase_if(materials, [](const auto& entry) { return entry.second && entry.first.expired(); });
        material = Share<Material>();
        material->switches = "";
        material->state = {.blend = Blend::Over, .hide = Hide::Nothing, .writesDepth = false};
        material->state.isNearer = liesOnSurface;
        material->queue = liesOnSurface ? 10 : 20;
        material->Set("_MainTex", texture);
    }
    return material;
}

Quads::Bytes Quads::ToBytes(Color color, bool shines) {
    const auto byte = [](float share) {
        return static_cast<std::uint8_t>(std::clamp(share, 0.f, 1.f) * 255 + 0.5f);
    };
    // Colours are multiplied by alpha: red 1 at alpha 0.5 gives 128. With alpha 0 the light is
    // added and nothing behind is dimmed.
    return {byte(color.r * color.a), byte(color.g * color.a), byte(color.b * color.a),
            shines ? std::uint8_t(0) : byte(color.a)};
}

void Quads::Set(DrawList::Corner* corners, Vec3 middle, Vec3 right, Vec3 up, Bytes color) {
    corners[0] = {middle - right + up, {0, 0}, color};
    corners[1] = {middle + right + up, {1, 0}, color};
    corners[2] = {middle - right - up, {0, 1}, color};
    corners[3] = {middle + right - up, {1, 1}, color};
}

Vec3 Quads::Side(Vec3 place, Vec3 direction, Vec3 eye, float width) {
    const Vec3 side = Cross(direction, place - eye);
    const float length = Length(side);
    // Seen exactly end on, the strip has no side to turn, and its width becomes nothing.
    return length > 0 ? side * (width / 2 / length) : Vec3();
}

void Quads::SetStrip(DrawList::Corner* corners, const End& from, const End& to) {
    corners[0] = {from.place + from.side, {from.along, 0}, from.color};
    corners[1] = {to.place + to.side, {to.along, 0}, to.color};
    corners[2] = {from.place - from.side, {from.along, 1}, from.color};
    corners[3] = {to.place - to.side, {to.along, 1}, to.color};
}
