/*
 * Keeps a grid of points, one row across the weapon for each step along the trail, and draws quads
 * between neighbouring rows. OnCreated fixes the sizes of the arrays, and OnEnabled gathers the
 * rows at the weapon. Update hands the segments one place on once the newest has grown too long,
 * then lays out the picture anew, while LateUpdate moves the first row with the weapon and bends
 * the two segments that this touches. A nodeCount of 0 marks a trail with a wrong setup: Update,
 * LateUpdate and Draw then do nothing.
 */
#include "game/weapons/smooth_weapon_trail.h"

#include "engine/log/log.h"

COMPONENT(SmoothWeaponTrail, segments, subdivisions, useHermiteInterpolation, subdivisionHermiteTension,
          subdivisionHermiteBias, maxSegmentLength, material, disabledByDefault, nodes)

void SmoothWeaponTrail::OnCreated() {
    std::erase(nodes, nullptr);
    if (segments < 2 || subdivisions < 0 || nodes.size() < 2 || !material) {
        LogError(object->Path() + ": a trail needs a material, 2 segments and 2 nodes");
        nodes.clear();
    }
    nodeCount = static_cast<int>(nodes.size());
    // One row more closes the last segment. With 10 segments, 1 subdivision and 2 nodes there are
    // 21 rows, 42 vertices, a stride of 4 and 20 lengths.
    rowCount = segments * (subdivisions + 1) + 1;
    segmentStride = (subdivisions + 1) * nodeCount;
    if (nodeCount > 0) {
        vertices.resize(rowCount * nodeCount);
        uvs.resize(vertices.size());
        segmentLengths.resize(segments * nodeCount);
    }
    if (disabledByDefault || nodeCount == 0) SetEnabled(false);
}

void SmoothWeaponTrail::OnEnabled() {
    Renderer::OnEnabled();
    // Puts the rows on top of each other at the nodes; otherwise a ribbon would stretch from where
    // the trail was last on.
    for (std::size_t i = 0; i < vertices.size(); ++i) vertices[i] = nodes[i % nodeCount]->Position();
}

void SmoothWeaponTrail::Update() {
    if (nodeCount == 0 || !MeasureHead()) return;
    ShiftSegments();
    SpreadPicture();
}

// Measures from each node to the start of the second segment. One node beyond the limit is enough,
// as the rows can only move together.
bool SmoothWeaponTrail::MeasureHead() {
    bool isFull = false;
    for (int n = 0; n < nodeCount; ++n) {
        segmentLengths[n] = Length(nodes[n]->Position() - vertices[segmentStride + n]);
        isFull |= segmentLengths[n] > maxSegmentLength;
    }
    return isFull;
}

// Each moves one place towards the tail; the newest stays as its own successor.
void SmoothWeaponTrail::ShiftSegments() {
    const auto tail = vertices.end() - nodeCount, last = tail - segmentStride;
    // The ranges overlap and move towards the end, so the copy has to run from the back.
    std::copy_backward(vertices.begin(), last, tail);
    std::copy_n(last, nodeCount, tail);
    std::copy_backward(segmentLengths.begin(), segmentLengths.end() - nodeCount, segmentLengths.end());
}

// The picture lies on the trail by its length, whole from the tail to the head.
void SmoothWeaponTrail::SpreadPicture() {
    const int rows = subdivisions + 1;
    for (int n = 0; n < nodeCount; ++n) {
        const float across = static_cast<float>(n) / static_cast<float>(nodeCount - 1);
        float total = 0, sum = 0, before = 0;
        for (int s = 0; s < segments; ++s) total += segmentLengths[s * nodeCount + n];
        const auto uv = [&](int row) -> Vec2& { return uvs[row * nodeCount + n]; };
        // There is nothing to divide by while the points of this node lie together.
        if (total == 0) {
            for (int row = 0; row < rowCount; ++row) uv(row) = {across, 1 / static_cast<float>(rowCount)};
            continue;
        }
        uv(rowCount - 1) = {across, 0};
        // Starts at the tail, where the sum is 0. A newest length of 1 and an oldest of 3 give,
        // with 1 subdivision, 0, 0.375, 0.75, 0.875 and 1 from the last row to the first.
        for (int s = segments - 1; s >= 0; --s) {
            sum += segmentLengths[s * nodeCount + n];
            const float along = sum / total;
            for (int k = 0; k < rows; ++k)
                uv(s * rows + k) = {across,
                                    Mix(along, before, static_cast<float>(k) / static_cast<float>(rows))};
            before = along;
        }
    }
}

// Older segments keep their shape, as they move as a whole.
void SmoothWeaponTrail::LateUpdate() {
    if (nodeCount == 0) return;
    for (int n = 0; n < nodeCount; ++n) vertices[n] = nodes[n]->Position();
    // The first row is an end of segment 0 and a neighbour of segment 1; segment 2 does not read
    // it.
    Smooth(1);
    Smooth(0);
}

// Writes only the rows inside a segment and reads only segment ends, so the order of the calls
// does not matter.
void SmoothWeaponTrail::Smooth(int segment) {
    for (int n = 0; n < nodeCount; ++n) {
        const auto start = [&](int s) {
            return vertices[s * segmentStride + n];
        };  // after the last: the tail
        const Vec3 p1 = start(segment), p2 = start(segment + 1);
        // Without a neighbour the segment is continued straight: ends at 4 and 6 give 2 before
        // them.
        const Vec3 p0 = segment > 0 ? start(segment - 1) : p1 * 2 - p2;
        const Vec3 p3 = segment < segments - 1 ? start(segment + 2) : p2 * 2 - p1;
        for (int k = 1; k <= subdivisions; ++k) {
            const float t = static_cast<float>(k) / static_cast<float>(subdivisions + 1);
            vertices[segment * segmentStride + k * nodeCount + n] =
                useHermiteInterpolation ? InterpolateHermite(p0, p1, p2, p3, t)
                                        : InterpolateCatmullRom(p0, p1, p2, p3, t);
        }
    }
}

// With tension and bias at 0 the tangents are (p2 - p0) / 2 and (p3 - p1) / 2, which gives the
// Catmull-Rom curve. A tension of 1 makes them 0.
Vec3 SmoothWeaponTrail::InterpolateHermite(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, float t) const {
    const float before = (1 + subdivisionHermiteBias) * (1 - subdivisionHermiteTension) / 2;
    const float after = (1 - subdivisionHermiteBias) * (1 - subdivisionHermiteTension) / 2;
    const Vec3 m0 = (p1 - p0) * before + (p2 - p1) * after;
    const Vec3 m1 = (p2 - p1) * before + (p3 - p2) * after;
    const float t2 = t * t, t3 = t2 * t;
    return p1 * (2 * t3 - 3 * t2 + 1) + m0 * (t3 - 2 * t2 + t) + m1 * (t3 - t2) + p2 * (3 * t2 - 2 * t3);
}

// Gives p1 at 0 and p2 at 1; halfway the weights are -1/16, 9/16, 9/16 and -1/16.
Vec3 SmoothWeaponTrail::InterpolateCatmullRom(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, float t) {
    const float t2 = t * t, t3 = t2 * t;
    return p0 * (t2 - (t + t3) / 2) + p1 * (1 - 2.5f * t2 + 1.5f * t3) + p2 * (t / 2 + 2 * t2 - 1.5f * t3) +
           p3 * ((t3 - t2) / 2);
}

void SmoothWeaponTrail::Draw(DrawList& list) {
    if (nodeCount == 0) return;
    constexpr std::array<std::uint8_t, 4> light{255, 255, 255, 0};  // hides nothing
    // The loops below fill four corners for each quad that is asked for here, so both counts must
    // change together.
    auto* corner = list.AddQuads(*material, (rowCount - 1) * (nodeCount - 1), vertices[0]);
    for (int row = 0; row < rowCount - 1; ++row) {
        for (int n = 0; n < nodeCount - 1; ++n) {
            const int here = row * nodeCount + n, next = here + nodeCount;
            for (const int i : {next, here, next + 1, here + 1}) *corner++ = {vertices[i], uvs[i], light};
        }
    }
}
