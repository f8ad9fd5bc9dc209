#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/time/delayed_call.h"
#include "game/common/common_utils.h"
#include "game/core/sound_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/data/weapon_kinds.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/skill_button.h"
#include "game/match/gameplay_controller.h"
#include "game/match/tell.h"
#include "game/net/network_manager.h"
#include "game/player/local_player_controller.h"
#include "game/weapons/wing.h"

// ---- Fire

bool LocalPlayerController::CanFire() const {
    static constexpr SkillType attacks[] = {SkillType::Rain_Of_Arrow, SkillType::Transfer, SkillType::Spurt};
    const auto isAsked = [](SkillType skill) {
        return std::ranges::find(SkillButton::IsWaitUseSkillRespond, skill) !=
               SkillButton::IsWaitUseSkillRespond.end();
    };
    return LifeState == PlayerLifeState::Alive && CurrentWeapon && !isChangingWeapon &&
           !GameplayUi::IsWaitChangeWeaponRespond && !CurrentWeapon->IsReloading && !IsDashing &&
           std::ranges::none_of(attacks, isAsked);
}

bool LocalPlayerController::IsNotFlying() const {
    return CurrentFlyState != FlyState::Fly_Up && CurrentFlyState != FlyState::Fly_Forward;
}

void LocalPlayerController::StartFire(bool force) {
    if (!CurrentWeapon) return;
    auto& weapon = *CurrentWeapon;
    if (!CanFire() || !weapon.CanShoot()) {
        if (isChangingWeapon || GameplayUi::IsWaitChangeWeaponRespond || weapon.IsReloading) StopShooting();
        return;
    }
    const bool hasScope = KindOf(weapon.subItemType).attack == Attack::Scope;
    const bool shootsOnRelease = GameplayUi::CurrentZoomMode == ZoomMode::Zoom_Snap_Shoot &&
                                 GameplayUi::FireButtonsHeld == 2 &&
                                 (hasScope || weapon.subItemType == SubItemType::Bow);
    if (shootsOnRelease && !force) return;
    PlayShot();
    Shoot(false);
    if (hasScope) Tell(&GameplayUi::ShowFireCooldown, weapon.FireInterval);
}

void LocalPlayerController::StopShooting() {
    EndShots();
    CurrentWeapon->OnFireReleased();
}

bool LocalPlayerController::Shoot(bool isSkillShot) {
    if (IsLatent) SetLatent(false, true);
    auto& weapon = *CurrentWeapon;
    const auto shot = weapon.ShootLocal(isSkillShot);
    if (shot.directions.empty()) return false;

    shotParts.clear();
    for (const Vec3 way : shot.directions) {
        shotParts += '&';
        CommonUtils::AppendVector3(shotParts, way);
    }
    shotParts += "&" + std::to_string(GameplayController::NextBulletId);
    reporter->RecordAction(SyncSpecialKey::Position_Shoot, Urgency::Kept, shotParts);
    NetworkManager::Instance->SendDataToServer(NetworkKey::Fire, nullptr, nullptr, 5, 1);

    if (!isSkillShot) {
        weapon.OnOutOfAmmo();
        const float reload = KindOf(weapon.subItemType).SharedReload(*RemoteConfigManager::Config);
        if (reload > 0) {
            for (const auto& other : Weapons) {
                if (other->subItemType == weapon.subItemType && !other->IsReloading) {
                    other->SetReloadRemaining(reload);
                }
            }
        }
    }
    if (shot.sound) PlayClip(*shot.sound, shot.sound->audioClipDefault, 1);
    return true;
}

void LocalPlayerController::EndFire() {
    if (!CurrentWeapon) return;
    SetAimIndicator(false);
    StopShooting();
    flight->FlyOnAfterShots();
    reporter->RecordAction(SyncSpecialKey::Position_Shoot_End, Urgency::SentNow);
}

// ---- Where a shot or skill will lead

void LocalPlayerController::SetAimIndicator(bool on) {
    animationController->SetAiming(on);
    if (!CurrentWeapon || CurrentWeapon->subItemType != SubItemType::Bow) return;
    if (const auto indicator = GetIndicator(BowIndicator)) indicator->SetActive(on);
    CurrentWeapon->SetAiming(on);
}

void LocalPlayerController::ResetIndicators() {
    if (!leaveGuideToggle || !indicatorParent) return;
    Tell(&GameplayUi::CancelToggle, true);
    indicatorParent->SetParent(object);
    indicatorParent->SetLocalPosition(indicatorLocalPosition);
    indicatorParent->SetLocalRotation({});
    HideIndicators();
}

void LocalPlayerController::ReleaseIndicators() {
    if (!indicatorParent) return;
    leaveGuideToggle ? indicatorParent->SetParentInPlace(object->Parent()) : HideIndicators();
}

void LocalPlayerController::HideIndicators() {
    for (const auto& indicator : indicators) indicator->SetActive(false);
}

// ---- Ammunition

bool LocalPlayerController::CanReload() const {
    return CurrentWeapon && !CurrentWeapon->IsMagazineFull() && !IsDashing;
}

void LocalPlayerController::ReloadWeapon(int weaponId, float reloadTime) {
    if (!CurrentWeapon || CurrentWeapon->WeaponIndex != weaponId) return;
    IPlayerInGameplay::ReloadWeapon(weaponId, reloadTime);
    reporter->RecordAction(SyncSpecialKey::Position_Reload_Ammo, Urgency::Kept,
                           "&" + CommonUtils::FormatFloat(reloadTime));
}

void LocalPlayerController::RestoreWeaponAmmo(int weaponIndex, int ammo, std::int64_t reloadStart) {
    if (weaponIndex < 0 || weaponIndex >= std::ssize(Weapons))
        return LogWarning(Join("there is no weapon ", std::to_string(weaponIndex), " to load"));
    Weapons[weaponIndex]->RestoreAmmoState(ammo, reloadStart);
}

void LocalPlayerController::RefillAllWeapons() {
    for (const auto& weapon : Weapons) weapon->RefillAmmo();
}

// ---- Another weapon

void LocalPlayerController::ChangeWeapon(int index, bool isSkipAnimationChangeWeapon) {
    if (CurrentWeapon && CurrentWeapon->WeaponIndex == index) return;
    Hold(Weapons.at(index), isSkipAnimationChangeWeapon || CurrentFlyState == FlyState::Fly_Forward);
    ResetIndicators();
    reporter->RecordAction(SyncSpecialKey::Position_Change_Weapon, Urgency::Kept,
                           "&" + std::to_string(index));
    if (isSkipAnimationChangeWeapon) return;
    CurrentWeapon->OnEquip();

    // It cannot shoot while it is being drawn.
    const int milliseconds = RCD::ForWeapon(RemoteConfigManager::Config->TLFCW, CurrentWeapon->subItemType);
    isChangingWeapon = true;
    const Callback<> end{this, &LocalPlayerController::EndWeaponChange};
    CancelCalls(end);
    CallAfter(static_cast<float>(milliseconds) / 1000, end);
}
