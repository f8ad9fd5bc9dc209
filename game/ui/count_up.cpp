/*
 * Runs a tween from the number shown to the amount, and writes text and bar at each step.
 */
#include "game/ui/count_up.h"

#include "engine/data/format.h"
#include "game/common/common_utils.h"

COMPONENT(CountUp, amount, format, seconds, delay, bar, SetAmount)

void CountUp::OnEnabled() {
    Show(0);
    SetAmount(amount);
}

void CountUp::SetAmount(int newAmount) {
    amount = newAmount;
    tween.Kill();
    // A hidden one just keeps the amount; OnEnabled counts up to it later.
    if (!object->IsActive()) return;
    const auto step = [this, begin = shown](float share) {
        Show(Mix(begin, static_cast<float>(amount), share));
    };
    tween = Tween::Run({this, step}, {.seconds = seconds, .ease = Ease::OutQuart, .delay = delay});
}

void CountUp::FillBar(int newTotal, int newWhole) {
    total = newTotal;
    whole = newWhole;
    Show(shown);
}

void CountUp::Show(float now) {
    shown = now;
    if (bar) {
        const float missing = static_cast<float>(amount) - now;
        // With total 130, whole 200, amount 50 and 20 shown, 30 are missing, so the bar stands at
        // 100 / 200.
        bar->SetValue(whole > 0 ? (static_cast<float>(total) - missing) / static_cast<float>(whole) : 0);
    }
    // A float cannot hold every large int, so the end shows the amount itself: 16777217 would come
    // out as 16777216.
    const auto whole = now == static_cast<float>(amount) ? amount : static_cast<int>(now);
    object->Get<Text>()->text = Format(format, CommonUtils::FormatNumber(whole));
}
