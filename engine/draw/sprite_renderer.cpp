/*
 * Turns a sprite into quads of the draw list. Width and height are cut separately, each cut
 * pairing a place in the sprite with one in the picture, and each span of columns crossed with a
 * span of rows gives one quad. A simple sprite goes through the sliced path with a border of zero.
 */
#include "engine/draw/sprite_renderer.h"

#include "engine/draw/quads.h"

COMPONENT(SpriteRenderer, texture, color, mode, size, border, sortingOrder, facesCamera)

Vec2 SpriteRenderer::DrawnSize() const {
    if (mode != SpriteMode::Simple) return size;
    if (!texture) return {};
    return {static_cast<float>(texture->Width()) / pixelsPerUnit,
            static_cast<float>(texture->Height()) / pixelsPerUnit};
}

namespace {

// Where the columns or rows of a sprite begin and end, in the world and in the picture.
struct Cut {
    float at, uv;
};

void CutSliced(std::vector<Cut>& cuts, float size, float pixels, float first, float last) {
    const float unit = SpriteRenderer::pixelsPerUnit;
    // The outer parts keep their size and the middle stretches: a picture of 100 pixels with
    // borders of 20, drawn 3 wide, is cut at 0, 0.2, 2.8 and 3, which show 0, 0.2, 0.8 and 1 of
    // the picture.
    cuts = {{0, 0}, {first / unit, first / pixels}, {size - last / unit, 1 - last / pixels}, {size, 1}};
}

void CutTiled(std::vector<Cut>& cuts, float size, float pixels) {
    const float tile = pixels / SpriteRenderer::pixelsPerUnit;
    cuts.clear();
    // The last tile is cut off, not squeezed: tiles 1 wide over a size of 2.5 end with the pair 2
    // and 2.5, which shows the picture from 0 to 0.5. A size of zero gives no cuts.
    for (float at = 0; at < size; at += tile) {
        const float end = std::min(at + tile, size);
        cuts.insert(cuts.end(), {{at, 0}, {end, (end - at) / tile}});
    }
}

}  // namespace

void SpriteRenderer::Draw(DrawList& list) {
    if (!texture) return;
    const auto [width, height] = DrawnSize();
    const auto pixelsX = static_cast<float>(texture->Width()),
               pixelsY = static_cast<float>(texture->Height());
    static std::vector<Cut> columns, rows;
    if (mode == SpriteMode::Tiled) {
        CutTiled(columns, width, pixelsX);
        CutTiled(rows, height, pixelsY);
    } else {
        const auto [left, bottom, right, top] = mode == SpriteMode::Sliced ? border : Vec4();
        CutSliced(columns, width, pixelsX, left, right);
        CutSliced(rows, height, pixelsY, bottom, top);
    }

    const auto& place = object->ToWorld();
    // The direction comes from the view, but the scale of the object is kept as the length of its
    // axis.
    const Vec3 right = facesCamera ? list.view.right * Length(place.x) : place.x;
    const Vec3 up = facesCamera ? list.view.up * Length(place.y) : place.y;
    const auto bytes = Quads::ToBytes(color);
    // Cuts count from the lower left, so half the size is taken off to centre the sprite on its
    // object. Rows count upwards but the picture downwards, hence 1 - row.uv.
    const auto corner = [&](const Cut& column, const Cut& row) {
        return DrawList::Corner{place.origin + right * (column.at - width / 2) + up * (row.at - height / 2),
                                {column.uv, 1 - row.uv},
                                bytes};
    };
    // Tiles lie side by side: each has cuts of its own.
    const std::size_t step = mode == SpriteMode::Tiled ? 2 : 1;
    // Four sliced cuts share their edges and make three spans; six tiled cuts make three pairs.
    // The loops below must write exactly as many quads as are asked for here.
    const auto count = [&](const auto& cuts) { return step == 2 ? cuts.size() / 2 : cuts.size() - 1; };
    auto* corners = list.AddQuads(*Quads::MaterialFor(texture),
                                  static_cast<int>(count(columns) * count(rows)), place.origin, sortingOrder);
    for (std::size_t y = 0; y + 1 < rows.size(); y += step) {
        for (std::size_t x = 0; x + 1 < columns.size(); x += step) {
            *corners++ = corner(columns[x], rows[y + 1]);
            *corners++ = corner(columns[x + 1], rows[y + 1]);
            *corners++ = corner(columns[x], rows[y]);
            *corners++ = corner(columns[x + 1], rows[y]);
        }
    }
}
