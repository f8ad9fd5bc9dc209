#pragma once

#include "engine/object/object.h"

/// Turns the view with the phone.
class GyroSupport : public Component {
public:
    static constexpr int order = 90;  // before what depends on the view

private:
    void OnCreated() override;
    void LateUpdate() override;
    void OnDestroyed() override;
    void ApplySettings();
    float Input(float rate, float unbiased, float sensitivity) const;

    float gyroThreshold = 0.05f;  // radians a second below which nothing turns

    int gyroMode = 0;
    float verticalSensitivity = 1, horizontalSensitivity = 1;
};
