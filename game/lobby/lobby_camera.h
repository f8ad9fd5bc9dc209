#pragma once

#include "engine/object/object.h"

/// Stands beside a screen of the lobby: while that is open, the main camera is off, since the screen has a
/// stage of its own, or on, since one with a stage lies below.
class LobbyCamera : public Component {
private:
    void OnEnabled() override { Switch(isOn); }
    void OnDisabled() override { Switch(!isOn); }
    void Switch(bool on) const;

    bool isOn = false;
    bool hasLight = false;  // the lobby's light goes with the camera
};
