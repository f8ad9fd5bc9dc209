/*
 * Draws a ring of 60 short arcs, each in the colour that its place stands for. The picker's HSV is
 * copied into a field at creation and on each change, and drawing reads only that copy.
 */
#include "game/characters/weapon_skins/color_ring.h"

COMPONENT(ColorRing, picker, channel, width)

void ColorRing::OnCreated() {
    Follow(picker->CurrentHsv());
    picker->onHSVChanged.Add({this, &ColorRing::Follow});
}

void ColorRing::Draw(CanvasPainter& painter) const {
    constexpr int steps = 60;
    constexpr float overlap = 0.002f;  // else the seams would be seen
    const float light = std::max(now.z, ColorPicker::seenOnRings);
    for (int i = 0; i < steps; ++i) {
        // Two scales: share stops at 59/60, since hue 1 would repeat hue 0, while value reaches
        // exactly 1, so that the last arc shows the full channel.
        const float share = static_cast<float>(i) / steps, value = static_cast<float>(i) / (steps - 1);
        const Vec3 hsv = channel == ColorChannel::Hue          ? Vec3{share, 0.8f, 1}
                         : channel == ColorChannel::Saturation ? Vec3{now.x, value, light}
                                                               : Vec3{now.x, now.y, value};
        auto quad = painter.Place(painter.rect, ColorPicker::ToColor(hsv));
        quad.kind = Quad::Ring;
        quad.rim = width * painter.Scale();
        quad.arcBegin = share;
        quad.arcShare = 1.f / steps + overlap;
        painter.Add(quad);
    }
}
