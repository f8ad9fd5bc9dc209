/*
 * Declares a camera effect that leads lens distortion and field of view away together and later
 * back, with one routine for each.
 */
#pragma once

#include "engine/draw/camera.h"
#include "engine/time/routine.h"

/// Bends and widens the view for a while.
class CameraEffect : public Component {
public:
    static inline Ref<CameraEffect> Instance;

    void StartEffect(float lensTarget);
    void EndEffect(float smoothTime);
    // Both values stay where they are; only EndEffect leads them back.
    void StopEffect();

private:
    void OnCreated() override { Instance = this; }
    void OnStarted() override;

    void LeadTo(float lens, float fieldOfView, float smoothTime);
    Routine Ease(float Camera::*value, float target, float smoothTime);

    Ref<Camera> _camera;
    float lerp_time_Start = 0.2f;
    float Fov_Amount = 8;  // degrees

    // Read from the camera in OnStarted, so StartEffect and EndEffect need that first.
    float baseFieldOfView = 0;
    Routine lensRoutine, fieldOfViewRoutine;
};
