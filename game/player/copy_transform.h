#pragma once

#include "engine/object/object.h"

/// Follows another object, so that a rig can aim at what is chosen while the game runs.
class CopyTransform : public Component {
public:
    void SetTarget(const Ref<Object>& target);

private:
    void Update() override;

    Ref<Object> takeTransform;
    bool active = false;
    bool copyPos = true;
    bool copyLocalPos = false;  // the target's own place, taken as one in the world
    bool copyRot = false;
    bool copyLocalRot = false;  // the same for its rotation; else its rotation in the world counts as local
};
