/*
 * Puts a mesh into the draw list of a view, for one material after another. Draw and DrawShadow
 * first drop the whole mesh if its ball is out of view. DrawPart then does the same for single
 * pieces, sorts the rest roughly from near to far and joins neighbours into longer ranges.
 */
#include "engine/draw/mesh_renderer.h"

COMPONENT(Renderer, layer, castsShadow)
COMPONENT(MeshRenderer, mesh, materials)

const std::vector<Shared<Material>>& MeshRenderer::Materials() const {
    return materials.empty() && mesh ? mesh->materials : materials;
}

void MeshRenderer::Prepare() {
    if (mesh) mesh->Bind();
    for (const auto& material : Materials()) {
        if (material) material->Use(Shape());
    }
}

void MeshRenderer::Draw(DrawList& list) {
    if (!mesh || !list.view.Sees(Middle(), Radius())) return;
    const auto& all = Materials();
    const auto& parts = mesh->data.parts;
    for (std::size_t i = 0; i < all.size(); ++i) {
        if (!all[i]) continue;
        i < parts.size() ? DrawPart(list, *all[i], {parts[i].first, parts[i].count})
                         : DrawWith(list, *all[i]);
    }
}

void MeshRenderer::DrawShadow(DrawList& list, Material& material) {
    if (mesh && list.view.Sees(Middle(), Radius())) DrawWith(list, material);
}

// The nearest pieces in view come first, since what they hide costs nothing then. Neighbours are drawn as
// one.
void MeshRenderer::DrawPart(DrawList& list, Material& material, DrawList::Range range) {
    const auto& place = object->ToWorld();
    const auto& pieces = mesh->data.pieces;
    if (pieces.size() < 2) return list.Add(material, *mesh, range, place);
    struct Seen {
        float distance;
        DrawList::Range range;
        bool isShaded;
    };
    // Keeps its memory from call to call, so two calls must not run at once.
    static std::vector<Seen> seen;
    seen.clear();
    constexpr float band = 12;  // is about as near
    for (const auto& piece : pieces) {
        const Vec3 middle = ToWorld(place, piece.middle);
        // Only what lies in both counts: a piece from 30 to 90 in a part from 0 to 50 gives 30 to
        // 50.
        const auto first = std::max(piece.first, range.first);
        const auto end = std::min(piece.first + piece.count, range.first + range.count);
        const float radius = piece.radius * Length(place.x);
        if (first >= end || !list.view.Sees(middle, radius)) continue;
        // Distances 5 and 11 both become 0, 13 becomes 1. The stable sort keeps the order within a
        // band, so neighbours stay side by side and can be joined.
        seen.push_back({std::floor(Length(middle - list.view.position) / band),
                        {first, end - first},
                        list.IsShaded(middle, radius)});
    }
    std::ranges::stable_sort(seen, {}, &Seen::distance);
    DrawList::Range together;
    bool areShaded = false;
    for (const auto& [distance, next, isShaded] : seen) {
        // 0 to 30 and 30 to 50 become 0 to 50; a gap or other shading adds what was gathered and
        // starts afresh.
        if (together.count > 0 && (together.first + together.count != next.first || areShaded != isShaded))
            list.Add(material, *mesh, std::exchange(together, {}), place, {}, areShaded);
        areShaded = isShaded;
        if (together.count == 0) together.first = next.first;
        together.count += next.count;
    }
    if (together.count > 0) list.Add(material, *mesh, together, place, {}, areShaded);
}

Vec3 MeshRenderer::Middle() const {
    const auto& [x, y, z, origin] = object->ToWorld();
    return origin + x * mesh->middle.x + y * mesh->middle.y + z * mesh->middle.z;
}

// The largest scale counts, so the ball still holds a mesh that is stretched along one axis.
float MeshRenderer::Radius() const {
    const Vec3 scale = object->Scale();
    return mesh->radius * std::max({scale.x, scale.y, scale.z});
}
