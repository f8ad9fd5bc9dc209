#pragma once

#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/time/tween.h"

/// Lets the text of its object count up to an amount, from zero whenever it is shown.
class CountUp : public Component {
public:
    /// Counts on from what is shown now.
    void SetAmount(int newAmount);
    /// The bar grows with the amount, which is already in the total.
    void FillBar(int total, int whole);

private:
    void OnEnabled() override;
    void Show(float amount);

    int amount = 0;
    std::string format = "{0}";
    float seconds = 0.6f;
    float delay = 0;
    Ref<Slider> bar;

    float shown = 0;
    int total = 0, whole = 0;  // of the bar
    Tween tween;
};
