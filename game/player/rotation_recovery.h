#pragma once

#include "engine/object/object.h"

/// Turns its object back to rest.
class RotationRecovery : public Component {
private:
    void Update() override;

    float recoverySpeed = 0.5f;  // share of the way in a second
};
