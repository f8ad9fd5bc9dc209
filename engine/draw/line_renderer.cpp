/*
 * Turns a row of points into a band of quads that faces the eye, one quad between each two
 * neighbours. Width and colour run evenly by the number of the point, not by the length of the
 * way.
 */
#include "engine/draw/line_renderer.h"

#include <algorithm>
#include <limits>

#include "engine/draw/quads.h"

COMPONENT(LineRenderer, texture, shines, startWidth, endWidth, widest, startColor, endColor, points)

namespace {

float DistanceBetween(Vec3 eye, const std::vector<Vec3>& line) {
    float least = std::numeric_limits<float>::max();
    for (std::size_t i = 1; i < line.size(); ++i) {
        const Vec3 way = line[i] - line[i - 1];
        const float square = Dot(way, way);
        // The nearest place on the piece, kept between its ends. Two equal points would divide by
        // zero, so they count as one point.
        const float share = square > 0 ? std::clamp(Dot(eye - line[i - 1], way) / square, 0.f, 1.f) : 0;
        least = std::min(least, Length(line[i - 1] + way * share - eye));
    }
    return least;
}

}  // namespace

void LineRenderer::Draw(DrawList& list) {
    const int count = static_cast<int>(points.size());
    if (count < 2) return;
    auto* corners = list.AddQuads(*Quads::MaterialFor(texture), count - 1, points[count / 2]);
    const Vec3 eye = list.view.position;
    // One limit serves the whole line, taken at its nearest place: widest 0.02 at 3 metres allows
    // a width of 0.06.
    const float limit = widest > 0 ? widest * DistanceBetween(eye, points) : std::max(startWidth, endWidth);
    const auto end = [&](int i) {
        const float share = static_cast<float>(i) / static_cast<float>(count - 1);
        const Vec3 direction = points[std::min(i + 1, count - 1)] - points[std::max(i - 1, 0)];
        return Quads::End{
            .place = points[i],
            .side = Quads::Side(points[i], direction, eye, std::min(Mix(startWidth, endWidth, share), limit)),
            .color = Quads::ToBytes(Mix(startColor, endColor, share), shines),
            .along = share};
    };
    // Each end is worked out once and shared by both quads that meet there, so the band has no
    // gaps.
    auto from = end(0);
    for (int i = 1; i < count; ++i, corners += 4) {
        const auto to = end(i);
        Quads::SetStrip(corners, from, to);
        from = to;
    }
}
