#include "engine/draw/line_renderer.h"

#include "engine/draw/quads.h"

COMPONENT(LineRenderer, texture, shines, startWidth, endWidth, startColor, endColor, points)

void LineRenderer::Draw(DrawList& list) {
    const int count = static_cast<int>(points.size());
    if (count < 2) return;
    auto* corners = list.AddQuads(*Quads::MaterialFor(texture), count - 1, points[count / 2]);
    const auto end = [&](int i) {
        const float share = static_cast<float>(i) / static_cast<float>(count - 1);
        const Vec3 direction = points[std::min(i + 1, count - 1)] - points[std::max(i - 1, 0)];
        return Quads::End{
            .place = points[i],
            .side = Quads::Side(points[i], direction, list.view.position, Mix(startWidth, endWidth, share)),
            .color = Quads::ToBytes(Mix(startColor, endColor, share), shines),
            .along = share};
    };
    auto from = end(0);
    for (int i = 1; i < count; ++i, corners += 4) {
        const auto to = end(i);
        Quads::SetStrip(corners, from, to);
        from = to;
    }
}
