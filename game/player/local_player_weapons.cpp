/*
 * Decides when the hero may shoot, reports his shots, and looks after ammunition and the change of
 * weapons. Move calls StartFire while fire is held or a tap is remembered; StartFire asks CanFire
 * and the weapon, then goes through Shoot, and EndFire closes the series. The rain of arrows calls
 * Shoot directly, past CanFire. A change of weapon sets isChangingWeapon, which blocks fire until
 * a delayed call to EndWeaponChange clears it.
 */
#include "game/player/local_player_weapons.h"

#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/sound_manager.h"
#include "game/data/match_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/weapon_kinds.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/skill_button.h"
#include "game/match/gameplay.h"
#include "game/match/tell.h"
#include "game/net/network_manager.h"
#include "game/player/aim_indicators.h"
#include "game/player/local_player_controller.h"
#include "game/player/move_reporter.h"

COMPONENT(LocalPlayerWeapons)

void LocalPlayerWeapons::OnCreated() {
    hero = object->Get<LocalPlayerController>();
    reporter = object->Get<MoveReporter>();
    flight = object->Get<LocalPlayerFlight>();
    indicators = object->GetBelow<AimIndicators>();
}

// ---- Fire

bool LocalPlayerWeapons::CanFire() const {
    // These skills attack by themselves, so fire is refused from the moment one is asked for until
    // the request leaves the waiting list.
    static constexpr SkillType attacks[] = {SkillType::Rain_Of_Arrow, SkillType::Transfer, SkillType::Spurt};
    const auto isAsked = [](SkillType skill) {
        return std::ranges::find(Gameplay::Current->IsWaitUseSkillRespond, skill) !=
               Gameplay::Current->IsWaitUseSkillRespond.end();
    };
    return hero->LifeState == PlayerLifeState::Alive && hero->CurrentWeapon && !isChangingWeapon &&
           !Gameplay::Current->IsWaitChangeWeaponRespond && !hero->CurrentWeapon->IsReloading &&
           !hero->IsDashing && std::ranges::none_of(attacks, isAsked);
}

void LocalPlayerWeapons::StartFire(bool force) {
    if (!hero->CurrentWeapon) return;
    auto& weapon = *hero->CurrentWeapon;
    if (!CanFire() || !weapon.CanShoot()) {
        // Only a change or a reload ends the running shots; other obstacles, such as a dash, leave
        // them as they are.
        if (isChangingWeapon || Gameplay::Current->IsWaitChangeWeaponRespond || weapon.IsReloading)
            hero->EndShots();
        return;
    }
    const bool isEmpty = weapon.Ammo < 1 && !hero->IsHoldingMeleeWeapon;
    if (isEmpty) return weapon.OnOutOfAmmo();  // a lost connection has ended its reload
    const auto& kind = KindOf(weapon.subItemType);
    const bool hasScope = kind.attack == Attack::Scope;
    // With both fire buttons held in this mode, a scoped or drawn weapon holds its shot back, and
    // only a forced call gets past.
    const bool shootsOnRelease = Gameplay::Current->CurrentZoomMode == ZoomMode::Zoom_Snap_Shoot &&
                                 Gameplay::Current->FireButtonsHeld == 2 && (hasScope || kind.isDrawn);
    if (shootsOnRelease && !force) return;
    hero->PlayShot();
    Shoot(false);
    // Has to be read before tapEnd is cleared, as HasTap is false from then on. A tap with no
    // button held ends its fire at once, since no release will follow.
    const bool wasTap = HasTap();
    tapEnd = 0;
    if (wasTap && !hero->IsFireHeld()) EndFire();
    if (hasScope) Tell(&GameplayUi::ShowFireCooldown, weapon.FireInterval);
}

void LocalPlayerWeapons::RememberTap() {
    constexpr float patience = 0.3f;
    tapEnd = Time::Now() + patience;
}

// It waits for as long as he is held up, and so much longer.
void LocalPlayerWeapons::Update() {
    const bool isHeldUp = isChangingWeapon || Gameplay::Current->IsWaitChangeWeaponRespond ||
                          hero->IsSpinning || hero->IsThrown() || hero->IsDashing;
    // Asking HasTap first means that a tap already run out is not brought back. One made in the
    // middle of a roll lasts until 0.3 s after it.
    if (isHeldUp && HasTap()) RememberTap();
}

// In flight or after death a tap does not count, so Update does not prolong it either and it soon
// lapses.
bool LocalPlayerWeapons::HasTap() const {
    return Time::Now() < tapEnd && hero->IsNotFlying() && hero->LifeState == PlayerLifeState::Alive;
}

// Needs a weapon in hand. False means that the weapon gave no shot and nothing was reported, so a
// caller may simply try again.
bool LocalPlayerWeapons::Shoot(bool isSkillShot) {
    if (hero->IsLatent) hero->SetLatent(false, true);
    auto& weapon = *hero->CurrentWeapon;
    const auto shot = weapon.ShootLocal(isSkillShot);
    if (shot.directions.empty()) return false;

    shotParts.clear();
    for (const Vec3 way : shot.directions) {
        shotParts += '&';
        CommonUtils::AppendVector3(shotParts, way);
    }
    // Two directions and a next bullet id of 17 make "&first&second&17": the id always comes last,
    // however many directions there are.
    shotParts += "&" + std::to_string(Gameplay::Current->Flying.NextBulletId);
    reporter->RecordAction(SyncSpecialKey::Position_Shoot, Urgency::Kept, shotParts);
    NetworkManager::Instance->SendDataToServer(NetworkKey::Fire, nullptr, nullptr, 5, 1);

    // Shots of a skill are free: they start neither a reload nor the shared wait below.
    if (!isSkillShot) {
        weapon.OnOutOfAmmo();
        const float reload = KindOf(weapon.subItemType).SharedReload(*RemoteConfigManager::Config);
        if (reload > 0) {
            for (const auto& other : hero->Weapons) {
                // Weapons of the same kind share the wait, so switching to a twin does not get
                // round it. One that is already reloading keeps its own time.
                if (other->subItemType == weapon.subItemType && !other->IsReloading) {
                    other->SetReloadRemaining(reload);
                }
            }
        }
    }
    if (shot.sound) hero->PlayClip(*shot.sound, shot.sound->audioClipDefault, 1);
    return true;
}

void LocalPlayerWeapons::EndFire() {
    if (!hero->CurrentWeapon) return;
    SetAimIndicator(false);
    hero->EndShots();
    flight->FlyOnAfterShots();
    reporter->RecordAction(SyncSpecialKey::Position_Shoot_End, Urgency::SentNow);
}

void LocalPlayerWeapons::SetAimIndicator(bool on) {
    hero->animationController->SetAiming(on);
    // Only drawn weapons have this marker; for the others just the animation changes.
    if (hero->CurrentWeapon && KindOf(hero->CurrentWeapon->subItemType).isDrawn)
        indicators->At(AimIndicators::Bow)->SetActive(on);
}

// ---- Ammunition

bool LocalPlayerWeapons::CanReload() const {
    return hero->CurrentWeapon && !hero->CurrentWeapon->IsMagazineFull() && !hero->IsDashing;
}

void LocalPlayerWeapons::RestoreWeaponAmmo(int weaponIndex, int ammo, std::int64_t reloadStart) {
    // An index outside the list is logged and dropped, before it can reach the vector.
    if (weaponIndex < 0 || weaponIndex >= std::ssize(hero->Weapons))
        return LogWarning(Join("there is no weapon ", std::to_string(weaponIndex), " to load"));
    hero->Weapons[weaponIndex]->RestoreAmmoState(ammo, reloadStart);
}

void LocalPlayerWeapons::RefillAllWeapons() {
    for (const auto& weapon : hero->Weapons) weapon->RefillAmmo();
}

// ---- Another weapon

void LocalPlayerWeapons::ChangeWeapon(int index, bool isSkipAnimationChangeWeapon) {
    // Choosing the weapon already in hand must not start the draw again, which would block fire.
    if (hero->CurrentWeapon && hero->CurrentWeapon->WeaponIndex == index) return;
    hero->Hold(hero->Weapons.at(index),
               isSkipAnimationChangeWeapon || hero->CurrentFlyState == FlyState::Fly_Forward);
    indicators->Hide();
    reporter->RecordAction(SyncSpecialKey::Position_Change_Weapon, Urgency::Kept,
                           "&" + std::to_string(index));
    // Without the animation there is no new draw time, so this call adds no block on fire.
    if (isSkipAnimationChangeWeapon) return;
    hero->CurrentWeapon->OnEquip();

    // It cannot shoot while it is being drawn.
    const int milliseconds =
        RCD::ForWeapon(RemoteConfigManager::Config->TLFCW, hero->CurrentWeapon->subItemType);
    isChangingWeapon = true;
    // A second change must drop the first timer: 0.3 s into a draw of 0.4 s, the old call would
    // otherwise unlock the new weapon after only 0.1 s.
    CancelCalls(this);
    CallAfter(static_cast<float>(milliseconds) / 1000, {this, &LocalPlayerWeapons::EndWeaponChange});
}

void LocalPlayerWeapons::EndWeaponChange() {
    // If this is called before the timer runs out, the pending call must go too, or it could cut a
    // later draw short.
    CancelCalls(this);
    isChangingWeapon = false;
}

// HoldsWeapon asks this in a deep fall, so that the weapon stays in his hands while he loads or
// draws it.
bool LocalPlayerWeapons::IsLoadingOrChanging() const {
    return isChangingWeapon || (hero->CurrentWeapon && hero->CurrentWeapon->IsReloading);
}
