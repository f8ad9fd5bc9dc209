#include "engine/canvas/shape.h"

RECORD(Paint, rim, top, bottom, lip)
RECORD(Shadow, drop, blur, color)
COMPONENT(Shape, paint, radius, corners, lean, rim, shine, lip, shadow)

void Shape::Draw(CanvasPainter& painter) const {
    const auto& rect = painter.rect;
    const float scale = painter.Scale();
    const float most = std::min(rect.width, rect.height) / 2;
    const auto place = [&](float drop, const Gradient& colors) {
        auto quad = painter.Place({rect.xMin, rect.yMin, rect.width, rect.height}, colors * color, lean);
        quad.center = {quad.center.x - quad.up.x * drop * scale, quad.center.y - quad.up.y * drop * scale};
        const auto round = [&](float part) { return std::min(radius * part, most) * scale; };
        quad.corners = {round(corners.x), round(corners.y), round(corners.z), round(corners.w)};
        return quad;
    };
    if (shadow.color.a > 0) {
        auto quad = place(shadow.drop, shadow.color);
        quad.softness = shadow.blur * scale;
        painter.Add(quad);
    }
    if (lip > 0 && paint.lip.a > 0) painter.Add(place(lip, paint.lip));
    auto quad = place(0, {paint.top, paint.bottom});
    quad.rim = rim * scale;
    quad.drop = shine * scale;
    if (rim > 0 || shine != 0) quad.rimColor = painter.Place({}, paint.rim * color).topLeft;
    painter.Add(quad);
}
