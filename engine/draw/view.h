#pragma once

#include <array>

#include "engine/data/math.h"

/// How a camera looks at the world.
struct View {
    Vec3 position;
    Vec3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};
    std::array<Vec4, 4> rows{};   // from the world to the picture, whose sides lie at -1 and 1
    std::array<Vec4, 6> sides{};  // of what it sees; their normals point inwards
    bool isUpsideDown = false;

    static View From(Vec3 position, Quat rotation);
    void SetPerspective(float fieldOfView, float aspect, float near,
                        float far);  // degrees from top to bottom
    void SetParallel(float halfHeight, float aspect, float near, float far);
    /// For pictures whose first row is the upper one, as in files.
    View UpsideDown() const;

    /// The way from the middle of the picture to its right side or its upper edge, at a distance of 1.
    Vec3 ToRight() const { return ToEdge(rows[0]); }
    Vec3 ToTop() const { return ToEdge(rows[1]); }

    bool Sees(Vec3 middle, float radius) const;
    Vec4 Project(Vec3 point) const;

private:
    static Vec3 ToEdge(const Vec4& row);
    void FindSides();
};

constexpr float Dot(const Vec4& row, Vec3 point) {
    return row.x * point.x + row.y * point.y + row.z * point.z + row.w;
}
