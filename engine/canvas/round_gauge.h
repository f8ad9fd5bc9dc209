#pragma once

#include "engine/canvas/graphic.h"

/// A line around the middle of its rectangle, clockwise from the top, that shows an amount: ammunition,
/// health, time.
class RoundGauge : public Graphic {
public:
    float amount = 1;            // 0 to 1: the part that has the ring's colour
    Color rest{0, 0, 0, 0.35f};  // the colour of the other part
    float width = 12;
    float begin = 0;  // parts of a whole round
    float length = 1;
    int segments = 1;
    float gap = 0.02f;  // between segments
    bool hasRoundEnds = false;

    void Draw(CanvasPainter& painter) const override;
    bool ShowsOnlyFields() const override { return true; }

private:
    void DrawPart(CanvasPainter& painter, float from, float to, Color color) const;
};
