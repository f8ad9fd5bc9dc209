#pragma once

#include "engine/draw/mesh_renderer.h"
#include "engine/time/routine.h"

/// Moves the picture of its object's material in a few steps, puts it back, and does so again after a while.
class TestAnimMaterial : public Component {
public:
    /// A run that goes on already is not stopped.
    void PlayOffsetAnimation(Vec2 pauseRange, int stepCount, Vec2 fromOffset, Vec2 toOffset, float stepTime,
                             bool resetAfterRun);

    Vec2 pauseRange{10, 20};  // seconds between two runs; not above 0: one run only
    int stepCount = 4;
    Vec2 fromOffset;
    Vec2 toOffset{1, 1};  // the step after the last one
    float stepTime = 0.15f;
    bool resetAfterRun = true;

private:
    void OnStarted() override;
    Routine AnimateOffset();
    void ShowOffset(Vec2 offset) { material->Set("_Offset", Vec4{offset.x, offset.y, 0, 0}); }

    Shared<Material> material;  // its own
};
