/*
 * Draws each segment as up to two arcs, the filled one in its own colour and the remainder in that
 * of the rest.
 */
#include "engine/canvas/round_gauge.h"

COMPONENT(RoundGauge, amount, rest, width, begin, length, segments, gap, hasRoundEnds)

void RoundGauge::Draw(CanvasPainter& painter) const {
    const float segment = length / static_cast<float>(std::max(segments, 1));
    // A single closed round has no gap.
    const float space = segments > 1 || length < 1 ? gap : 0;
    const float filled = length * std::clamp(amount, 0.0f, 1.0f);
    for (int i = 0; i < std::max(segments, 1); ++i) {
        const float from = static_cast<float>(i) * segment, to = from + segment - space;
        // With length 1, 4 segments, gap 0.02 and amount 0.6, the third runs from 0.5 to 0.73 and
        // changes colour at 0.6.
        DrawPart(painter, std::max(from, filled), to, rest);
        DrawPart(painter, from, std::min(to, filled), color);
    }
}

void RoundGauge::DrawPart(CanvasPainter& painter, float from, float to, Color partColor) const {
    if (to <= from || partColor.a == 0) return;
    auto quad = painter.Place(painter.rect, partColor);
    quad.kind = Quad::Ring;
    quad.rim = width * painter.Scale();
    quad.arcBegin = begin + from;
    // The sign only tells the batch about round ends; the length is the same.
    quad.arcShare = hasRoundEnds ? from - to : to - from;
    painter.Add(quad);
}
