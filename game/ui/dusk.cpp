/*
 * Covers the screen at a given darkness, waits for loading to end, then fades out and hides
 * itself.
 */
#include "game/ui/dusk.h"

#include "engine/time/time.h"
#include "game/core/app_state.h"

COMPONENT(Dusk, group)

void Dusk::Begin(float darkness) {
    // A fade still running would go on brightening and hide the object too early.
    StopRoutines(this);
    object->MoveLast();
    object->SetActive(true);
    group->alpha = darkness;
    Brighten();
}

Routine Dusk::Brighten() {
    constexpr double patience = 0.5;
    constexpr float seconds = 0.14f;
    co_await NextFrame();
    // Waits half a second at most, even if loading goes on.
    co_await Until([end = Time::RealNow() + patience] {
        return !AppState::Current || AppState::Current->loadingCount <= 0 || Time::RealNow() > end;
    });
    for (; group->alpha > 0; group->alpha -= Time::RealDelta() / seconds) co_await NextFrame();
    object->SetActive(false);
}
