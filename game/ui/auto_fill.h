#pragma once

#include "engine/canvas/image.h"

/// Fills its image over and over. All with the same time sweep in step.
class AutoFill : public Component {
private:
    void OnCreated() override;
    void OnEnabled() override;
    void Update() override;

    float fillTime = 1;
    Vec2 fillRange{1, 0};  // begin and end
    float fillDelta = 0;
    Ref<Image> fillImage;
};
