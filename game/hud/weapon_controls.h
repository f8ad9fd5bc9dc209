#pragma once

#include "engine/canvas/image.h"
#include "game/hud/item_slots.h"

using SwitchWeaponReply = struct Respond41;

/// Which weapon the local player holds, and its reloads.
class WeaponControls : public Component {
public:
    void SelectSlot(int slot, bool isAuto);
    void OnViewDoubleTapped(const Touch& touch);
    void Click_SwitchWeaponByDoubleTap();
    /// A skill needs a weapon of this kind in hand; the server knows.
    void TakeForSkill(SubItemType type);
    /// The first weapon, at the beginning of a life.
    void TakeFirst();

    void Click_ReloadAmmo();
    void HandleEmptyMagazine();

    /// The weapon that the server knows in hand, and when it was last shot.
    void FollowServer(int weaponIndex, std::int64_t lastShot);

    /// On its buttons; of the one in hand also around the crosshair.
    void UpdateWeaponSlot(const Ref<CharacterWeaponInGameplay>& weapon);
    void UpdateWeaponSlotWithTime(const Ref<CharacterWeaponInGameplay>& weapon, float reloadSeconds);

private:
    void OnCreated() override;
    void LateUpdate() override;

    bool IsBusy() const;
    bool IsSwitchBlocked(bool isAuto) const;
    void OnChangeWeaponRespond(int resultCode, const Shared<SwitchWeaponReply>& reply);
    void RetrySwitch();
    void Accept(std::int64_t lastShot);
    void Hold(int weaponIndex, bool isSkipAnimation);
    void ShowLook();
    void ShowAmmo();
    void Reload(bool isAutoSwitch, Callback<> onRespond);
    bool CanReload() const;
    void AutoSwitchWeapon();
    int NextLoadedWeapon() const;  // -1: none
    const Ref<GameplayItemUi>& CurrentSlot() const;

    std::string emptySound;
    Ref<Image> crosshairIcon;
    Ref<Object> specialButton;  // zooms
    Ref<Image> fireButtonRight;
    Shared<Texture> fireButtonNormalSprite, fireButtonZoomAndShootSprite;
    Ref<Object> reloadButton;
    Ref<Object> reloadWeapon;
    Ref<RoundGauge> reloadCountdownImage;

    Ref<ItemSlots> slots;
    int previousWeaponIndex = -1, currentWeaponIndex = -1, requestedWeaponIndex = -1;
    // Asked for amid a roll, a dash or an answer of the server, and done after it
    int wantedSlot = -1;
    bool wantsReload = false;
    bool isAutoSwitchRequest = false;
    int switchFailureCount = 0;
};
