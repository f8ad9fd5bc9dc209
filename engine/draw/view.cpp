#include "engine/draw/view.h"

#include <algorithm>
#include <numbers>

namespace {

// Gives how far a point lies along the direction, times the factor.
Vec4 Along(Vec3 direction, Vec3 from, float factor) {
    const Vec3 d = direction * factor;
    return {d.x, d.y, d.z, -Dot(d, from)};
}

}  // namespace

View View::From(Vec3 position, Quat rotation) {
    View view;
    view.position = position;
    view.right = rotation * Vec3{1, 0, 0};
    view.up = rotation * Vec3{0, 1, 0};
    view.forward = rotation * Vec3{0, 0, 1};
    return view;
}

void View::SetPerspective(float fieldOfView, float aspect, float near, float far) {
    const float zoom = 1 / std::tan(fieldOfView * std::numbers::pi_v<float> / 360);
    rows = {Along(right, position, zoom / aspect), Along(up, position, zoom),
            Along(forward, position, (far + near) / (far - near)), Along(forward, position, 1)};
    rows[2].w -= 2 * far * near / (far - near);
    FindSides();
}

void View::SetParallel(float halfHeight, float aspect, float near, float far) {
    rows = {Along(right, position, 1 / (halfHeight * aspect)), Along(up, position, 1 / halfHeight),
            Along(forward, position, 2 / (far - near)), Vec4{0, 0, 0, 1}};
    rows[2].w -= (far + near) / (far - near);
    FindSides();
}

View View::Mirrored(Vec3 normal, Vec3 point) const {
    View view = *this;
    view.isMirrored = !isMirrored;
    const float offset = -Dot(normal, point);
    for (auto& row : view.rows) {
        const float along = 2 * (row.x * normal.x + row.y * normal.y + row.z * normal.z);
        row = {row.x - along * normal.x, row.y - along * normal.y, row.z - along * normal.z,
               row.w - along * offset};
    }
    view.position = position - normal * (2 * (Dot(normal, position) + offset));
    view.FindSides();
    return view;
}

void View::FindSides() {
    for (int i = 0; i < 6; ++i) {
        const auto &row = rows[i / 2], &last = rows[3];
        const float sign = i % 2 ? 1.f : -1.f;
        const Vec4 side{last.x + sign * row.x, last.y + sign * row.y, last.z + sign * row.z,
                        last.w + sign * row.w};
        const float length = Length({side.x, side.y, side.z});
        sides[i] = {side.x / length, side.y / length, side.z / length, side.w / length};
    }
}

bool View::Sees(Vec3 middle, float radius) const {
    return std::ranges::all_of(sides, [&](const Vec4& side) { return Dot(side, middle) > -radius; });
}

Vec4 View::Project(Vec3 point) const {
    return {Dot(rows[0], point), Dot(rows[1], point), Dot(rows[2], point), Dot(rows[3], point)};
}
