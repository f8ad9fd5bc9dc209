#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/rect_transform.h"

/// The speed stripes of the largest button: every few seconds they run across it.
class Stripes : public Component {
private:
    void OnCreated() override { object->MoveTo(0); }  // below what the button says
    void OnEnabled() override { time = 0; }
    void Update() override;

    float pause = 4;
    float run = 0.5f;
    float distance = 260;

    float time = 0;
};
