#pragma once

#include "engine/canvas/text.h"
#include "engine/time/tween.h"

/// Lets the text of its object count up to an amount, from zero whenever it is shown.
class CountUp : public Component {
public:
    /// Counts on from what is shown now.
    void SetAmount(int newAmount);

private:
    void OnEnabled() override;
    void Show(float amount);

    int amount = 0;
    std::string format = "{0}";
    float seconds = 0.6f;
    float delay = 0;

    float shown = 0;
    Tween tween;
};
