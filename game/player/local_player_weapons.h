#pragma once

#include "engine/object/object.h"

class AimIndicators;
class LocalPlayerController;
class LocalPlayerFlight;
class MoveReporter;

/// What the hero of this device takes in hand, shoots and reloads.
class LocalPlayerWeapons : public Component {
public:
    bool CanFire() const;
    void StartFire(bool force);
    void EndFire();
    /// For a moment: who taps before the weapon may shoot again, is drawn, or he lands, gets his shot then.
    void RememberTap();
    bool HasTap() const;
    bool Shoot(bool isSkillShot);
    void SetAimIndicator(bool on);

    bool CanReload() const;
    void RestoreWeaponAmmo(int weaponIndex, int ammo, std::int64_t reloadStart);
    void RefillAllWeapons();

    void ChangeWeapon(int index, bool isSkipAnimationChangeWeapon);
    /// It can shoot.
    void EndWeaponChange();
    /// It needs its hands.
    bool IsLoadingOrChanging() const;

private:
    void OnCreated() override;
    void Update() override;

    Ref<LocalPlayerController> hero;
    Ref<MoveReporter> reporter;
    Ref<LocalPlayerFlight> flight;
    Ref<AimIndicators> indicators;

    bool isChangingWeapon = false;
    double tapEnd = 0;      // the shot of a tap may follow until then
    std::string shotParts;  // of the last shot
};
