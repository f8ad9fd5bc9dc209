#pragma once

#include "game/weapons/shooting_weapon.h"

/// Shoots straight at what the camera aims at, more or less.
class Gun : public ShootingWeapon {
public:
    /// Of the skills some make a gun slower, others faster but less exact.
    void ApplySkillLevel(const SkillLevelInfo& level) override;

protected:
    Vec3 AimLocal(Vec3 from) override;
    Vec3 AimBot(Vec3 from, Vec3 target) override;
    virtual float Spread() const { return currentSpread; }
};

class WeaponPistol : public Gun {};
class WeaponSMG : public Gun {};

/// Its barrels turn while it shoots.
class WeaponMachinegun : public Gun {
protected:
    void ShowShot() override;

private:
    void Update() override;

    Ref<Object> barrels;
    float turnSpeed = 0;  // degrees a second
    double lastShownShot = -1;
};

/// Sends many pellets at once.
class WeaponShotgun : public Gun {
protected:
    int BulletsPerShot() const override { return Item->SBC; }
    Ref<Object> BotFirePoint() const override { return muzzleFlash; }
};

/// Exact only through its scope.
class WeaponSniper : public Gun {
protected:
    Vec3 AimBot(Vec3 from, Vec3 target) override { return target - from; }
    float Spread() const override;
};
