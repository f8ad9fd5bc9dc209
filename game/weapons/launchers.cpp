/*
 * Aims the launchers and shows whether the next shot is in them. Each shot books ShowLoaded for
 * the end of ReloadDuration; for the RPG that ends in HideAmmoDemo, which puts the loaded rocket
 * back. HideAmmoDemo may also be called earlier, and doing it twice changes nothing.
 */
#include "game/weapons/launchers.h"

#include "engine/data/random.h"
#include "engine/time/delayed_call.h"
#include "game/match/player_in_gameplay.h"
#include "game/match/tell.h"
#include "game/player/camera_follow_player.h"
#include "game/weapons/effect_controller.h"

COMPONENT(Launcher)
COMPONENT(WeaponGrenade)
COMPONENT(WeaponRpg, rocketDemo, loadedRocket, muzzleFlashPoint)

Vec3 Launcher::AimLocal(Vec3 from) {
    return CameraFollowPlayer::Instance->GetAimTargetPoint(from, bulletTemplate->flySpeed,
                                                           bulletTemplate->bulletGravity);
}

void Launcher::ShowShot() {
    ShootingWeapon::ShowShot();
    // Drops what an earlier shot has booked, so that it cannot show the weapon loaded too soon.
    CancelCalls(this);
    CallAfter(ReloadDuration, {this, &Launcher::ShowLoaded});
}

Vec3 WeaponGrenade::AimLocal(Vec3 from) { return CameraFollowPlayer::Instance->GetAimPointFrom(from); }

void WeaponRpg::Initialize(const Ref<IPlayerInGameplay>& owner, const Shared<ItemRecord>& item, int index) {
    Launcher::Initialize(owner, item, index);
    rocketDemoAnchor = owner->LeftHandPoint;
}

// Whoever took it out of the hand, or died, may have done so between two rockets: the next one comes later.
void WeaponRpg::OnEnabled() {
    Launcher::OnEnabled();
    rocketDemo->SetActive(false);
}

// It is in the launcher now.
void WeaponRpg::HideAmmoDemo() {
    rocketDemo->SetActive(false);
    loadedRocket->SetActive(true);
}

Vec3 WeaponRpg::AimLocal(Vec3 from) {
    constexpr float distance = 5.5f;
    // The spread is a radius at 5.5 ahead: a currentSpread of 0.2 turns the shot aside by about 2
    // degrees at most.
    const Vec2 aside = Random::InUnitCircle() * currentSpread;
    return Look(Launcher::AimLocal(from)) * Vec3{aside.x, aside.y, distance};
}

void WeaponRpg::ShowShot() {
    Launcher::ShowShot();
    loadedRocket->SetActive(false);
    Tell(&EffectController::PlayRpgFire, muzzleFlashPoint->Position(), muzzleFlashPoint->Forward());
}

void WeaponRpg::LateUpdate() {
    // The rocket is not a child of the hand here, so it is moved there again while it shows.
    if (!rocketDemoAnchor || !rocketDemo->IsActive()) return;
    rocketDemo->SetPosition(rocketDemoAnchor->Position());
    rocketDemo->SetRotation(rocketDemoAnchor->Rotation());
}
