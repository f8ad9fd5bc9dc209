#pragma once

#include "engine/object/object.h"

/// The point that a hero of the lobby looks at: the player, now and then something beside him, and every
/// finger on the screen.
class Gaze : public Component {
private:
    void OnEnabled() override { glance = {}; }
    void Update() override;
    Vec3 Wanted();

    float reach = 4;  // of a glance, from the player's eye

    Vec3 glance;
    float secondsLeft = 0;  // of the glance
};
