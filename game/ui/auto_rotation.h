#pragma once

#include "engine/object/object.h"

/// Spins its object, or swings it to and fro.
class AutoRotation : public Component {
public:
    void SetPaused(bool paused) { SetEnabled(!paused); }

private:
    void LateUpdate() override;

    float rotationSpeed = 5;
    Vec3 rotationDirection{0, 0, 1};
    bool isPingPong = false;
    Vec3 eulerAnglesMax{0, 120, 0};  // of the whole swing; 0: none around this axis
    Vec3 pingPongAngles;
};
