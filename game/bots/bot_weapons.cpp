// Where a bot looks, what it holds and how well it shoots.
#include "engine/data/random.h"
#include "engine/time/time.h"
#include "game/bots/bot_controller.h"
#include "game/data/remote_config_manager.h"
#include "game/weapons/character_weapon_in_gameplay.h"

namespace {

/// What the configuration has for a kind of weapon.
template <class Number>
float Setting(const std::vector<Number>& values, SubItemType weapon) {
    const int index = static_cast<int>(weapon) - static_cast<int>(SubItemType::Region_Equipment);
    return index >= 0 && index < std::ssize(values) ? static_cast<float>(values[index]) : 0;
}

bool IsForCloseCombat(SubItemType weapon) {
    return weapon == SubItemType::Shotgun || weapon == SubItemType::Knife || weapon == SubItemType::Shield;
}

bool IsMain(SubItemType weapon) {
    return weapon == SubItemType::SMG || weapon == SubItemType::Sniper || weapon == SubItemType::Machinegun;
}

}  // namespace

// ---- Where it looks. Its aim follows the target, so that who moves is harder to hit.

void BotController::FaceTarget() {
    TurnTo(CurrentTarget->Position);
    MoveAim(CurrentTarget->Position, AimFollowSpeed);
}

void BotController::LookAhead() {
    const Vec3 way = botAgent->HasPath() ? Unit(Level(botAgent->Velocity())) : Vec3();
    MoveAim(CenterPosition() + (way == Vec3() ? object->Forward() : way) * 5, 3);
    TurnTo(aim_);
}

void BotController::TurnTo(Vec3 point) {
    constexpr float turning = 3;
    const Vec3 way = Level(point - object->Position());
    if (Length(way) < 0.01f) return;
    object->SetRotation(Mix(object->Rotation(), Look(way), std::min(turning * Time::Delta(), 1.f)));
}

void BotController::MoveAim(Vec3 point, float speed) {
    aim_ = Mix(aim_, point, std::min(speed * Time::Delta(), 1.f));
    aimVisualize->SetPosition(aim_);
}

// ---- What it holds

void BotController::ReadWeapons() {
    MainWeaponIndex = CloseWeaponIndex = 0;
    for (const auto& weapon : Weapons) {
        if (IsMain(weapon->subItemType)) MainWeaponIndex = weapon->WeaponIndex;
        if (!IsForCloseCombat(weapon->subItemType)) continue;
        CloseWeaponIndex = weapon->WeaponIndex;
        CloseWeaponIsShield = weapon->subItemType == SubItemType::Shield;
        distanceRangeClose = weapon->Item->RE;
        if (weapon->subItemType == SubItemType::Shotgun) strafeDistance_Close *= 2;
    }
}

void BotController::UpdateCloseCombat() {
    CloseCombatMode = CurrentTarget && distanceRangeClose >= CurrentTarget->FlatDistance;
    if (CloseCombatMode) {
        ChangeWeapon(CloseWeaponIndex);
    } else if (CurrentWeaponIndex == CloseWeaponIndex) {
        SelectRangedWeapon(true);
    }
}

void BotController::SelectRangedWeapon(bool usesMain) {
    for (const auto& weapon : Weapons) {
        if (weapon->Ammo > 0 && !IsForCloseCombat(weapon->subItemType))
            return ChangeWeapon(weapon->WeaponIndex);
    }
    if (usesMain) ChangeWeapon(MainWeaponIndex);
}

void BotController::ChangeWeapon(int index) {
    if (index == CurrentWeaponIndex || index >= std::ssize(Weapons) || LifeState != PlayerLifeState::Alive)
        return;
    TakeInHand(index, false);
    CurrentWeapon->OnEquip();
    const float milliseconds = Setting(RemoteConfigManager::Config->TLFCW, CurrentWeapon->subItemType);
    weaponReadyTime = Time::Now() + milliseconds / 1000;
}

void BotController::TakeInHand(int index, bool isSkipAnimationChangeWeapon) {
    ShotCounter = 0;
    CurrentWeaponIndex = index;
    Hold(Weapons[index], isSkipAnimationChangeWeapon);
    constexpr float unlimited = 100;
    const float range = CurrentWeapon->Item->RE;
    const bool reachesFar = CurrentWeapon->subItemType == SubItemType::Sniper || range <= 0.1f;
    WeaponRange = reachesFar ? unlimited : range;
    KeepDistance = Setting(RemoteConfigManager::Config->BKDFW, CurrentWeapon->subItemType);
}

void BotController::ReloadWeapon(int weaponId, float reloadTime) {
    if (!CurrentWeapon || weaponId != CurrentWeaponIndex) return;
    CurrentWeapon->Reload();
    animationController->PlayReload(CurrentWeapon->subItemType, reloadTime);
}

// ---- How it shoots

void BotController::TryFire() {
    if (!CurrentTarget || !CurrentWeapon || IsSpinning) return;
    const bool isClear = CloseCombatMode || !Physics::CastLine(CenterPosition(), CurrentTarget->Position,
                                                               {.layers = groundLayer});
    if (isClear && Time::Now() >= weaponReadyTime && CurrentWeapon->Ammo > 0 && CurrentWeapon->CanShoot())
        Shoot();
}

void BotController::Shoot() {
    const auto weapon = CurrentWeapon;
    const auto kind = weapon->subItemType;
    const float interval = weapon->FireInterval > 0.001f ? weapon->FireInterval : weapon->ReloadDuration;
    animationController->PlayShoot(kind, true, ShotCounter, interval, weapon->weaponStyle);
    AimFollowSpeed = Random::Between(botConfig.ASMN, botConfig.ASMX);
    if (kind == SubItemType::Sniper && playStyle == BotPlayStyle::Sniper && Random::Between(0.f, 1.f) < 0.5f)
        MoveToNextGuardPoint();
    ShotCounter = (ShotCounter + 1) % 3;

    const auto shot = weapon->ShootBot(0, AimWithError());
    if (shot.directions.empty()) return;
    if (shot.sound) PlayClip(*shot.sound, shot.sound->audioClipDefault, shot.sound->volumeDefault);
    weapon->OnOutOfAmmo();
    if (weapon->Ammo < 1) SelectRangedWeapon(false);
    StopShooting();
    if (weapon == CurrentWeapon) animationController->PlayReload(kind, weapon->ReloadDuration);
    weapon->OnFireReleased();
}

Vec3 BotController::AimWithError() const {
    const auto kind = CurrentWeapon->subItemType;
    const auto known = std::ranges::find(botConfig.HPRD, kind, &HPRD::WT);
    const float probability = known == botConfig.HPRD.end() ? 0.5f : known->HPR;
    if (Random::Between(0.f, 1.f) <= probability) return aim_;
    const auto draw = [&] { return Random::Between(botConfig.EMN, botConfig.EMX) * botConfig.ES; };
    const float wild = kind == SubItemType::Machinegun ? 1.25f : 1;
    return aim_ + Vec3{draw(), draw() * 0.5f, draw()} * wild;
}

void BotController::StopShooting() {
    if (!CurrentWeapon) return;
    animationController->SetAiming(false);
    animationController->PlayShoot(CurrentWeapon->subItemType, false, 0, 1, CurrentWeapon->weaponStyle);
}
