#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/time/tween.h"

/// Moves to and fro from its place while it is shown: a hand that shows how to drag.
class Sway : public Component {
private:
    void OnEnabled() override;
    void OnDisabled() override;

    Vec2 way{100, 0};
    float seconds = 0.6f;
    Vec2 place;
    Tween tween;
};
