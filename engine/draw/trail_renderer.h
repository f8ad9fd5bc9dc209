#pragma once

#include "engine/draw/line_renderer.h"

/// The line that its object leaves behind, newest point first.
class TrailRenderer : public LineRenderer {
public:
    float seconds = 0.5f;     // until a point is gone
    float leastStep = 0.05f;  // between two points
    bool isDrawing = true;

    /// Forgets the way so far, as after a leap.
    void Clear();

private:
    void OnEnabled() override;
    void LateUpdate() override;

    std::vector<double> times_;  // when each point was left
};
