/*
 * Holds the settings of the pop and the running tween, which is ended on disabling and before each
 * new start.
 */
#pragma once

#include "engine/time/tween.h"

/// Pops its object in whenever it is shown.
class AutoScaleWhenEnable : public Component {
private:
    void OnEnabled() override;
    void OnDisabled() override { scaleTween.Kill(); }
    void PlayScale();

    // Zero or less starts at once.
    float delayTime = -1;
    Vec3 startScale{0.3f, 0.3f, 0.3f};
    Vec3 endScale{1, 1, 1};
    Ease scaleEase = Ease::OutBack;
    float scaleTime = 0.25f;
    bool isLoop = false;
    Loop loopType = Loop::Yoyo;
    Tween scaleTween;
};
