#pragma once

#include "engine/object/event.h"
#include "engine/object/object.h"

/// Hides its object, such as an explanation, when somebody taps elsewhere, also on the button that shows it.
class ClosesOutside : public Component {
public:
    void Close();

private:
    void OnEnabled() override { isTapped = false; }
    void Update() override;

    Event<> closed;
    bool isTapped = false;  // the finger has come down, but is not lifted yet
};
