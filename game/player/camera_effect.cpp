/*
 * Eases lens distortion and field of view to new values and back, each in a routine that runs once
 * a frame until its value arrives.
 */
#include "game/player/camera_effect.h"

#include "engine/time/time.h"

COMPONENT(CameraEffect, _camera, lerp_time_Start, Fov_Amount)

void CameraEffect::OnStarted() {
    baseFieldOfView = _camera->fieldOfView;
    _camera->lensDistortion = 0;
}

void CameraEffect::StartEffect(float lensTarget) {
    LeadTo(lensTarget, baseFieldOfView + Fov_Amount, lerp_time_Start);
}

void CameraEffect::EndEffect(float smoothTime) { LeadTo(0, baseFieldOfView, smoothTime); }

void CameraEffect::StopEffect() {
    lensRoutine.Stop();
    fieldOfViewRoutine.Stop();
}

void CameraEffect::LeadTo(float lens, float fieldOfView, float smoothTime) {
    // Two routines on the same value would pull it to different targets, so the old ones end
    // first.
    StopEffect();
    lensRoutine = Ease(&Camera::lensDistortion, lens, smoothTime);
    fieldOfViewRoutine = Ease(&Camera::fieldOfView, fieldOfView, smoothTime);
}

Routine CameraEffect::Ease(float Camera::*value, float target, float smoothTime) {
    float velocity = 0;
    // Follow only draws nearer to the target; within 0.01 the loop ends and the exact value is
    // set.
    while (std::abs(target - (*_camera).*value) > 0.01f) {
        (*_camera).*value = Follow((*_camera).*value, target, velocity, smoothTime, Time::Delta());
        co_await NextFrame();
    }
    (*_camera).*value = target;
}
