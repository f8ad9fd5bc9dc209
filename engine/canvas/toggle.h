#pragma once

#include "engine/object/object.h"

/// Is on or off. A button changes it: `Button  click = Switch`.
class Toggle : public Component {
public:
    Event<bool> changed;

    /// Raises changed when it is another value than before.
    void SetOn(bool on);
    void SetOnSilently(bool on);
    void Switch() { SetOn(!isOn); }

private:
    void OnEnabled() override { SetOnSilently(isOn); }

    bool isOn = false;
    Ref<Object> onLook;   // seen while it is on
    Ref<Object> offLook;  // seen while it is off
};
