#pragma once

#include "game/weapons/melee_weapon.h"

/// A shield in the left hand that stops what hits it, and a hammer in the right one.
class WeaponShield : public MeleeWeapon {
public:
    void Initialize(const Ref<IPlayerInGameplay>& owner, const Shared<ItemRecord>& item, int index) override;
    void AttachToPoints(const Shared<ItemRecord>& item, const AvatarSockets& sockets) override;
    Ref<Object> ShieldPoint() const override { return shield; }

protected:
    bool IsKnife() const override { return false; }

private:
    void LateUpdate() override;

    Ref<Object> stick, shield;
    Ref<Object> followTarget;  // the right hand
};
