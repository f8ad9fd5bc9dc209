#pragma once

#include "engine/object/object.h"

/// Hides its object, such as an explanation, when somebody taps elsewhere, also on the button that shows it.
class ClosesOutside : public Component {
private:
    void OnEnabled() override { isTapped = false; }
    void Update() override;

    bool isTapped = false;  // the finger has come down, but is not lifted yet
};
