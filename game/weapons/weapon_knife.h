#pragma once

#include "game/weapons/melee_weapon.h"

class WeaponKnife : public MeleeWeapon {
public:
    /// Each enemy whom a dash meets is struck once.
    void DashAttack(std::vector<Ref<IPlayerInGameplay>>& ignored) override;

protected:
    bool IsKnife() const override { return true; }
};
