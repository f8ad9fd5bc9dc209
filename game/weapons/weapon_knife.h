#pragma once

#include "engine/draw/trail_renderer.h"
#include "game/weapons/melee_weapon.h"

class WeaponKnife : public MeleeWeapon {
public:
    /// Each enemy whom a dash meets is struck once.
    void DashAttack(std::vector<Ref<IPlayerInGameplay>>& ignored) override;
    /// The blade leaves a trail for a moment, with every blow and while a skill uses it.
    void PlaySlash();

protected:
    bool IsKnife() const override { return true; }
    void ShowBlow() override { PlaySlash(); }

private:
    void Update() override;

    Ref<TrailRenderer> slash;
    double slashEnd = 0;
};
