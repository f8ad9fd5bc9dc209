/*
 * Moves, fades and scales an object into its place each time it is enabled, by a tween that drives
 * Come from share 0 to 1. Finish jumps to the end of that way, while Leave runs a separate fade
 * from the present alpha. All of them share one tween and kill the running one first, so that two
 * never write to the same group.
 */
#include "engine/canvas/entrance.h"

#include "engine/time/time.h"

COMPONENT(Entrance, from, scale, seconds, delay, apart, ease, Leave)

void Entrance::OnEnabled() {
    if (Time::scale == 0) return Finish();  // nothing would move it
    tween_.Kill();
    // Takes the starting look at once, since the tween may still wait for its delay.
    Come(0);
    // With a delay of 0.1 and 0.05 apart, the sibling at index 2 starts after 0.2 seconds.
    tween_ = Tween::Run({this, &Entrance::Come},
                        {.seconds = seconds, .ease = ease, .delay = delay + apart * object->Index()});
}

void Entrance::Come(float share) {
    const auto group = object->Get<CanvasGroup>();
    group->offset = Mix(from, Vec2(), share);
    // Opaque from half of the way on: a share of 0.25 gives 0.5.
    group->alpha = std::min(share * 2, 1.0f);
    // Without a scale of its own, the object keeps whatever local scale others gave it.
    if (scale == 1) return;
    const float now = Mix(scale, 1, share);
    object->SetLocalScale({now, now, 1});
}

void Entrance::Finish() {
    tween_.Kill();
    Come(1);
}

void Entrance::Leave() {
    tween_.Kill();
    const auto group = object->Get<CanvasGroup>();
    const auto step = [group, begin = group->alpha](float share) {
        group->alpha = Mix(begin, 0, share);
        group->offset = Mix(Vec2(), Vec2{0, -24}, share);
    };
    // Only the looks change; the object is still active when the fade is over.
    tween_ = Tween::Run({this, step}, {.seconds = 0.14f});
}
