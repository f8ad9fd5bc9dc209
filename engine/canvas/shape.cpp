/*
 * Builds one quad for the body and adds up to two recoloured copies of it first, the shadow and
 * then the lip, so that the body is added last.
 */
#include "engine/canvas/shape.h"

RECORD(Paint, rim, top, bottom, lip)
RECORD(Shadow, drop, blur, color)
COMPONENT(Shape, paint, radius, corners, lean, rim, shine, lip, shadow)

void Shape::Draw(CanvasPainter& painter) const {
    const float scale = painter.Scale();
    auto body = painter.Place(painter.rect, paint.top * color, paint.bottom * color, lean);
    // Half the shorter side limits each corner: at scale 1 and half sizes of 50 and 20, a radius
    // of 30 becomes 20.
    const float most = std::min(body.halfSize.x, body.halfSize.y);
    const auto round = [&](float part) { return std::min(radius * part * scale, most); };
    body.corners = {round(corners.x), round(corners.y), round(corners.z), round(corners.w)};

    const auto addBelow = [&](float drop, Color below, float blur) {
        // The copy is taken before the rim is set further down, so shadow and lip do not get it.
        auto quad = body;
        quad.center = body.center - body.up * (drop * scale);
        quad.topLeft = quad.topRight = quad.bottomLeft = quad.bottomRight = painter.ToBytes(below * color);
        quad.softness = blur * scale;
        painter.Add(quad);
    };
    if (shadow.color.a > 0) addBelow(shadow.drop, shadow.color, shadow.blur);
    if (lip > 0 && paint.lip.a > 0) addBelow(lip, paint.lip, 0);
    if (rim > 0 || shine != 0) {
        body.rim = rim * scale;
        body.drop = shine * scale;
        body.rimColor = painter.ToBytes(paint.rim * color);
    }
    painter.Add(body);
}
