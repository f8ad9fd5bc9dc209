/*
 * Sweeps an image's fill from one end of a range to the other, placed by the shared clock.
 */
#include "game/ui/auto_fill.h"

#include "engine/time/time.h"

COMPONENT(AutoFill, fillTime, fillRange)

void AutoFill::OnCreated() {
    fillImage = object->Get<Image>();
    // Update divides by this.
    if (fillTime == 0) fillTime = 1;
    if (fillRange.x > 1) {
        fillRange = {1, 0};
    } else if (fillRange.y > 1) {
        fillRange = {0, 1};
    }
}

void AutoFill::OnEnabled() {
    fillDelta = fillRange.y - fillRange.x;
    fillImage->fillAmount = 0;
}

void AutoFill::Update() {
    const double rounds = Time::Now() / fillTime;
    // At time 5 with fillTime 2, 2.5 rounds leave 0.5, so the sweep is halfway.
    fillImage->fillAmount = fillRange.x + fillDelta * static_cast<float>(rounds - std::floor(rounds));
}
