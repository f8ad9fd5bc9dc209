#pragma once

#include "engine/object/object.h"

/// The ears of the player; stands on the camera.
class AudioListener : public Component {
private:
    void LateUpdate() override;
};
