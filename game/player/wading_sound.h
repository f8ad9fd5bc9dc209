#pragma once

#include "engine/object/object.h"

/// Lets the sound beside it be heard only while it gets on: who stands still in water makes no steps.
class WadingSound : public Component {
private:
    void Update() override;

    Vec3 lastPlace;
};
