#pragma once

#include "engine/canvas/graphic.h"

/// Blots of paint in the colours of the skin that is on the weapon; they follow within a moment.
class SkinBlots : public Component {
private:
    void Update() override;

    std::vector<Ref<Graphic>> blots;  // red, green, blue, and again
};
