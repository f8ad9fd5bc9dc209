#pragma once

#include "engine/canvas/graphic.h"

/// Paper that flies up from both lower corners and rains down, once whenever it is shown.
class Confetti : public Graphic {
public:
    void Draw(CanvasPainter& painter) const override;
    bool ShowsOnlyFields() const override { return time > seconds; }

private:
    void OnEnabled() override;
    void Update() override;

    std::vector<Color> colors;
    int count = 140;
    float seconds = 7;

    struct Piece {
        Vec2 speed;
        float size, phase, spin;
        Color color;
    };
    std::vector<Piece> pieces;
    float time = 0;
};
