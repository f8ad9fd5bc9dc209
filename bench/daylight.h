#pragma once

#include "engine/draw/camera.h"
#include "engine/draw/sky.h"
#include "engine/draw/sun.h"

/// Something to see with, and something to see by.
inline void AddEyeAndSun(Vec3 eyePosition) {
    const auto eye = Object::Create("Eye");
    eye->SetLocalPosition(eyePosition);
    eye->Add<Camera>();
    const auto light = Object::Create("Sun");
    light->SetLocalRotation(FromAngles({45, 20, 0}));
    light->Add<Sun>();
    light->Add<Sky>();
}
