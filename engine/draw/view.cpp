/*
 * Builds a camera's projection and the six planes around what it sees, then projects points and
 * sorts out spheres with them. From sets the position and axes; SetPerspective or SetParallel
 * derives rows from these and then sides from rows, so one of them must run before Sees or
 * Project.
 */
#include "engine/draw/view.h"

#include <algorithm>
#include <numbers>

namespace {

// Gives how far a point lies along the direction, times the factor.
Vec4 Along(Vec3 direction, Vec3 from, float factor) {
    const Vec3 d = direction * factor;
    return {d.x, d.y, d.z, -Dot(d, from)};
}

Vec3 Cut(const Vec4& row) { return {row.x, row.y, row.z}; }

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
    // Dividing by 360 rather than 180 halves the angle: 90 degrees give tan 45°, so a zoom of 1.
    const float zoom = 1 / std::tan(fieldOfView * std::numbers::pi_v<float> / 360);
    rows = {Along(right, position, zoom / aspect), Along(up, position, zoom),
            Along(forward, position, (far + near) / (far - near)), Along(forward, position, 1)};
    // With near 1 and far 3 the row gives 2z - 3; divided by z that is -1 at the near plane and 1
    // at the far one.
    rows[2].w -= 2 * far * near / (far - near);
    FindSides();
}

void View::SetParallel(float halfHeight, float aspect, float near, float far) {
    rows = {Along(right, position, 1 / (halfHeight * aspect)), Along(up, position, 1 / halfHeight),
            Along(forward, position, 2 / (far - near)), Vec4{0, 0, 0, 1}};
    rows[2].w -= (far + near) / (far - near);
    FindSides();
}

View View::UpsideDown() const {
    View view = *this;
    view.isUpsideDown = !isUpsideDown;
    // This only swaps the lower and upper planes, so sides still hold.
    auto& row = view.rows[1];
    row = {-row.x, -row.y, -row.z, -row.w};
    return view;
}

Vec3 View::ToEdge(const Vec4& row) {
    const Vec3 way = Cut(row);
    // A row of length 2 gives a way of length 0.5, which is where the row reaches 1.
    return way / Dot(way, way);
}

void View::FindSides() {
    for (int i = 0; i < 6; ++i) {
        const auto &row = rows[i / 2], &last = rows[3];
        const float sign = i % 2 ? 1.f : -1.f;
        const Vec4 side{last.x + sign * row.x, last.y + sign * row.y, last.z + sign * row.z,
                        last.w + sign * row.w};
        // Sees compares with a radius, so the normals must have length 1.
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
