#pragma once

#include "engine/canvas/graphic.h"

/// Gives another graphic a colour while its own object is active, such as the text on a chosen tab.
class Recolor : public Component {
private:
    void OnEnabled() override { std::swap(graphic->color, color); }
    void OnDisabled() override { std::swap(graphic->color, color); }

    Ref<Graphic> graphic;
    Color color;
};
