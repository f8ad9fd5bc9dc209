#pragma once

#include "engine/object/object.h"

/// Hangs its object before the camera when a match begins.
class AssignVFX : public Component {
private:
    void OnCreated() override;
    void AttachToCamera();
};
