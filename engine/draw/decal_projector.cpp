/*
 * Cuts the triangles of nearby still meshes down to the projector's box and draws what remains as
 * quads. Draw works lazily: Project looks for surfaces and lets Cover cut each of them into a Mark
 * in world space, and later calls draw these marks again. A new projection follows only when the
 * object is enabled again or its matrix changes. ForgetWhatMoved drops marks whose surface is
 * gone, inactive or moved, and these stay away until the next projection.
 */
#include "engine/draw/decal_projector.h"

#include "engine/draw/quads.h"
#include "engine/draw/skinned_mesh_renderer.h"

COMPONENT(DecalProjector, texture, color, size, fadeFactor)

void DecalProjector::OnEnabled() {
    Renderer::OnEnabled();
    isProjected_ = false;
}

void DecalProjector::Draw(DrawList& list) {
    if (fadeFactor <= 0 || !texture) return;
    if (!isProjected_ || projectedFrom_ != object->ToWorld()) Project();
    ForgetWhatMoved();
    std::size_t count = 0;
    for (const auto& mark : marks_) count += mark.corners.size();
    if (count == 0) return;
    auto& material = *Quads::MaterialFor(texture, true);
    const auto bytes = Quads::ToBytes({color.r, color.g, color.b, color.a * fadeFactor});
    // Each triangle takes one quad of four corners: 12 corners make 4 quads and 16 written
    // corners, just as many as AddQuads reserves.
    auto* corners = list.AddQuads(material, static_cast<int>(count / 3), object->Position());
    for (const auto& mark : marks_) {
        for (std::size_t i = 0; i < mark.corners.size(); ++i) {
            const auto& [place, uv] = mark.corners[i];
            *corners++ = {place, uv, bytes};
            if (i % 3 == 2) *corners++ = {place, uv, bytes};  // a rectangle without its other half
        }
    }
}

/// Its mark would hang in the air, as that of a weapon whose owner walks on.
void DecalProjector::ForgetWhatMoved() {
    std::erase_if(marks_, [](const Mark& mark) {
        return !mark.surface || !mark.surface->object->IsActive() ||
               mark.surface->object->ToWorld() != mark.surfaceToWorld;
    });
}

void DecalProjector::Project() {
    isProjected_ = true;
    projectedFrom_ = object->ToWorld();
    marks_.clear();
    // Half the diagonal of the box is the radius of a ball around it. The distance test may let in
    // a surface that the box misses, but Cover then adds no mark.
    const float reach = Length(size * object->Scale()) / 2;
    for (auto* renderer : Shown()) {
        auto* surface = dynamic_cast<MeshRenderer*>(renderer);
        if (!surface || !surface->mesh || dynamic_cast<const SkinnedMeshRenderer*>(surface)) continue;
        if (Length(surface->Middle() - object->Position()) < surface->Radius() + reach) Cover(*surface);
    }
}

namespace {

// Cuts a polygon where its points leave the box from -0.5 to 0.5 along one axis.
void Cut(std::vector<Vec3>& polygon, float Vec3::*axis, float side) {
    // Swapped with the polygon at the end, so both keep their memory from cut to cut. Being
    // static, it rules out calls from two threads.
    static std::vector<Vec3> kept;
    kept.clear();
    const auto inside = [&](Vec3 point) { return 0.5f - point.*axis * side; };
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const Vec3 here = polygon[i], next = polygon[(i + 1) % polygon.size()];
        const float a = inside(here), b = inside(next);
        if (a >= 0) kept.push_back(here);
        // From x = 0.3 to x = 0.7 with side 1, a is 0.2 and b is -0.2, so the new point lies
        // halfway, at x = 0.5. One of the two is negative and the other is not, so a - b is never
        // zero here.
        if ((a >= 0) != (b >= 0)) kept.push_back(Mix(here, next, a / (a - b)));
    }
    polygon.swap(kept);
}

}  // namespace

void DecalProjector::Cover(MeshRenderer& surface) {
    // From the surface's own space into the box.
    const auto &box = projectedFrom_, &from = surface.object->ToWorld();
    // The cross products divided by the volume invert the box's matrix, even if its axes are
    // scaled or skewed. Dividing by size then makes the box run from -0.5 to 0.5.
    const Vec3 yz = Cross(box.y, box.z), zx = Cross(box.z, box.x), xy = Cross(box.x, box.y);
    const float volume = Dot(box.x, yz);
    const auto toBox = [&](Vec3 way) {
        return Vec3{Dot(way, yz), Dot(way, zx), Dot(way, xy)} / volume / size;
    };
    const Vec3 x = toBox(from.x), y = toBox(from.y), z = toBox(from.z),
               origin = toBox(from.origin - box.origin);
    const auto toWorld = [&](Vec3 p) {
        p = p * size;
        return box.x * p.x + box.y * p.y + box.z * p.z + box.origin;
    };

    const auto& mesh = surface.mesh->data;
    std::vector<Point> corners;
    static std::vector<Vec3> polygon;
    for (std::size_t i = 0; i < mesh.corners.size(); i += 3) {
        polygon.clear();
        for (std::size_t j = i; j < i + 3; ++j) {
            const Vec3 p = mesh.vertices[mesh.corners[j]].position;
            polygon.push_back(x * p.x + y * p.y + z * p.z + origin);
        }
        const auto isOutside = [&](float Vec3::*axis) {
            const float a = polygon[0].*axis, b = polygon[1].*axis, c = polygon[2].*axis;
            return std::min({a, b, c}) > 0.5f || std::max({a, b, c}) < -0.5f;
        };
        if (isOutside(&Vec3::x) || isOutside(&Vec3::y) || isOutside(&Vec3::z)) continue;
        const Vec3 normal = Cross(polygon[1] - polygon[0], polygon[2] - polygon[0]);
        if (normal.z < 0.1f * Length(normal)) continue;  // it looks away
        for (const auto axis : {&Vec3::x, &Vec3::y, &Vec3::z}) {
            Cut(polygon, axis, 1);
            Cut(polygon, axis, -1);
        }
        // The polygon is convex, so a fan from its first point fills it: five points give the
        // triangles 0 1 2, 0 2 3 and 0 3 4. Fewer than three points give none.
        for (std::size_t j = 2; j < polygon.size(); ++j) {
            for (const Vec3 point : {polygon[0], polygon[j - 1], polygon[j]})
                corners.push_back({toWorld(point), {point.x + 0.5f, 0.5f - point.y}});
        }
    }
    if (!corners.empty()) marks_.push_back({&surface, from, std::move(corners)});
}
