/*
 * Repeats a cycle of rest and run, held while a popup covers the stripes.
 */
#include "game/ui/stripes.h"

#include "engine/time/time.h"
#include "game/ui/game_popup.h"

COMPONENT(Stripes, pause, run, distance)

void Stripes::Update() {
    const auto top = GamePopup::GetTop();
    if (top && !object->IsIn(*top->object)) return;  // nobody looks
    time = std::fmod(time + Time::Delta(), pause + run);
    const float share = std::max(0.0f, (time - pause) / run);
    const auto group = object->Get<CanvasGroup>();
    // With the defaults, time 4.25 gives share 0.5, an offset of -260 * 0.25 = -65 and full alpha.
    group->offset.x = share > 0 ? -distance * (1 - share) * (1 - share) : 0;
    group->alpha = share > 0 ? std::min(share * 3, 1.0f) : 1;
}
