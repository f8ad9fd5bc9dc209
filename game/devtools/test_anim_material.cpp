/*
 * Steps the offset of a material through a loop of runs and pauses. OnStarted gives the renderer a
 * material of its own and starts the routine; PlayOffsetAnimation changes the settings that the
 * routine reads and starts another one.
 */
#include "game/devtools/test_anim_material.h"

#include "engine/data/random.h"
#include "engine/log/log.h"

COMPONENT(TestAnimMaterial, pauseRange, stepCount, fromOffset, toOffset, stepTime, resetAfterRun)

void TestAnimMaterial::OnStarted() {
    const auto renderer = object->Get<MeshRenderer>();
    if (!renderer) return LogError(object->Path() + " has no mesh");
    // A copy, so that other objects with the same material do not move along.
    material = Share(Material(*renderer->Materials().at(0)));
    renderer->SetMaterial(material);
    AnimateOffset();
}

void TestAnimMaterial::PlayOffsetAnimation(Vec2 newPauseRange, int newStepCount, Vec2 newFromOffset,
                                           Vec2 newToOffset, float newStepTime, bool newResetAfterRun) {
    pauseRange = newPauseRange;
    stepCount = newStepCount;
    fromOffset = newFromOffset;
    toOffset = newToOffset;
    stepTime = newStepTime;
    resetAfterRun = newResetAfterRun;
    // Before OnStarted there is no material; the new settings are then used by the run that it
    // starts.
    if (material) AnimateOffset();
}

Routine TestAnimMaterial::AnimateOffset() {
    while (stepCount >= 1) {
        // Held for the whole run, so a new stepTime counts from the next run on.
        const float seconds = stepTime;
        for (int i = 0; i < stepCount; ++i) {
            // Four steps show 0, 0.25, 0.5 and 0.75 of the way; toOffset itself is not reached.
            ShowOffset(Mix(fromOffset, toOffset, static_cast<float>(i) / static_cast<float>(stepCount)));
            co_await Seconds(seconds);
        }
        if (resetAfterRun) ShowOffset(fromOffset);
        if (pauseRange.x <= 0 || pauseRange.y <= 0) co_return;
        co_await Seconds(Random::Between(pauseRange.x, pauseRange.y));
    }
    // Reached only when stepCount is below 1: there is nothing to play, so the resting picture is
    // shown.
    ShowOffset(fromOffset);
}
