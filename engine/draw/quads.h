#pragma once

#include "engine/draw/draw_list.h"

/// Rectangles in the world: particles, lines, sprites.
struct Quads {
    /// The material for a picture that is shown as it is. Equal pictures share one.
    static const Shared<Material>& MaterialFor(const Shared<Texture>& texture, bool liesOnSurface = false);

    using Bytes = std::array<std::uint8_t, 4>;
    /// The colour of a corner. One that shines adds its light to what lies behind.
    static Bytes ToBytes(Color color, bool shines = false);

    /// Fills four corners; right and up lead from the middle to the edges.
    static void Set(DrawList::Corner* corners, Vec3 middle, Vec3 right, Vec3 up, Bytes color);

    /// The strip between two points, which turns its face to the eye. The ends may differ in width and
    /// colour.
    struct End {
        Vec3 place;
        Vec3 side;  // from the middle to the edge
        Bytes color;
        float along;  // of the picture
    };
    static Vec3 Side(Vec3 place, Vec3 direction, Vec3 eye, float width);
    static void SetStrip(DrawList::Corner* corners, const End& from, const End& to);
};
