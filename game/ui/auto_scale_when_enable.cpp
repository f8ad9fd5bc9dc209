/*
 * Restarts a scale tween whenever the object is enabled, after a delay if there is one.
 */
#include "game/ui/auto_scale_when_enable.h"

#include "engine/time/delayed_call.h"

COMPONENT(AutoScaleWhenEnable, delayTime, startScale, endScale, scaleEase, scaleTime, isLoop, loopType)

void AutoScaleWhenEnable::OnEnabled() {
    if (delayTime <= 0) return PlayScale();
    scaleTween.Kill();
    // Keeps the object invisible until the delay is over; PlayScale then sets the real start.
    object->SetLocalScale({0, 0, 0});
    CallAfter(delayTime, {this, &AutoScaleWhenEnable::PlayScale});
}

void AutoScaleWhenEnable::PlayScale() {
    // Two tweens at once would fight over the same scale.
    scaleTween.Kill();
    object->SetLocalScale(startScale);
    scaleTween =
        Tween::Scale(object, endScale,
                     {.seconds = scaleTime, .ease = scaleEase, .passes = isLoop ? 0 : 1, .loop = loopType});
}
