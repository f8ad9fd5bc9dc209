#pragma once

#include "engine/time/routine.h"

/// The node that a shield hangs on. It gives way to shots and comes back.
class ShieldTilt : public Component {
public:
    /// Other weapons hang straight.
    void SetHoldsShield(bool holds);
    /// The own one gives way to the side, so that the player sees past it.
    void Hit(bool isOwn);

private:
    void OnCreated() override;
    Routine ComeBack();
    void Turn(Vec3 newAngles);

    bool holdsShield = false;
    Vec3 angles;
    Routine comingBack;
};
