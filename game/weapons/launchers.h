#pragma once

#include "game/weapons/shooting_weapon.h"

/// Sends something off in an arc, and needs its reload time between two shots.
class Launcher : public ShootingWeapon {
protected:
    float Pause() const override { return ReloadDuration; }
    Vec3 AimLocal(Vec3 from) override;
    void ShowShot() override;
    /// The next shot is in it. The reload of the character shows how it gets there, unless a roll ends that.
    virtual void ShowLoaded() {}
};

class WeaponGrenade : public Launcher {
public:
    void Reload() override { MarkReloading(); }

protected:
    Vec3 AimLocal(Vec3 from) override;
};

/// The other hand shows the next rocket while it is put in.
class WeaponRpg : public Launcher {
public:
    void Initialize(const Ref<IPlayerInGameplay>& owner, const Shared<ItemRecord>& item, int index) override;
    void ShowAmmoDemo() override { rocketDemo->SetActive(true); }
    void HideAmmoDemo() override;

protected:
    void OnEnabled() override;
    Vec3 AimLocal(Vec3 from) override;
    void ShowShot() override;
    void ShowLoaded() override { HideAmmoDemo(); }

private:
    void LateUpdate() override;

    Ref<Object> rocketDemo, loadedRocket, muzzleFlashPoint;
    Ref<Object> rocketDemoAnchor;  // the other hand
};
