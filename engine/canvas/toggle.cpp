/*
 * Stores isOn and switches both looks before the event goes out, so listeners find the new state.
 */
#include "engine/canvas/toggle.h"

COMPONENT(Toggle, changed, isOn, onLook, offLook, SetOn, Switch)

void Toggle::SetOn(bool on) {
    if (on == isOn) return;
    SetOnSilently(on);
    changed(on);
}

void Toggle::SetOnSilently(bool on) {
    isOn = on;
    if (onLook) onLook->SetActive(on);
    if (offLook) offLook->SetActive(!on);
}
