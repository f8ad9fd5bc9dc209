/*
 * Gives guns their direction of fire, and their rate and spread under a skill. AimLocal scatters a
 * person's shots around the middle of the view by Spread, which the sniper rifle overrides, while
 * AimBot nudges a bot's shots by a small fixed amount. The machine gun also notes its last shown
 * shot, from which Update turns the barrels.
 */
#include "game/weapons/guns.h"

#include "engine/data/lookup.h"
#include "engine/data/random.h"
#include "engine/time/time.h"
#include "game/match/gameplay.h"
#include "game/player/camera_follow_player.h"

COMPONENT(Gun)
COMPONENT(WeaponPistol)
COMPONENT(WeaponSMG)
COMPONENT(WeaponMachinegun, barrels)
COMPONENT(WeaponShotgun)
COMPONENT(WeaponSniper)

void Gun::ApplySkillLevel(const SkillLevelInfo& level) {
    const auto stat = [&](SkillStatKey key) { return Lookup(level.Stats, key) / 100; };
    // Stats are percentages: 20 down and 50 up give -0.3, so without a bonus the interval shrinks
    // to 0.7 of FS.
    const float slower = stat(SkillStatKey::Shooting_Speed_Down) - stat(SkillStatKey::Shooting_Speed_Up);
    FireInterval = Item->FS * (1 + slower + Bonus("FS"));
    if (level.Stats.contains(SkillStatKey::Accuracy_Down))
        SetSpread(Item->SS * (1 + stat(SkillStatKey::Accuracy_Down) + Bonus("SS")));
}

// Through a point near the middle of the view, as far from it as the spread allows.
Vec3 Gun::AimLocal(Vec3 from) {
    constexpr float distance = 5.5f;
    const auto& follow = *CameraFollowPlayer::Instance;
    const Vec2 aside = Random::InUnitCircle() * Spread();
    return follow.RaycastAim(follow.mainCamera->object->ToWorld({aside.x, aside.y, distance})) - from;
}

Vec3 Gun::AimBot(Vec3 from, Vec3 target) {
    constexpr float deviation = 0.01f;
    const Vec2 aside = Random::InUnitCircle();
    // The nudge has the same length whichever way it points, and turns the shot by about 0.6
    // degrees at most.
    return Unit(target - from) + Unit({aside.x, aside.y, 0}) * deviation;
}

void WeaponMachinegun::ShowShot() {
    Gun::ShowShot();
    lastShownShot = Time::Now();
}

void WeaponMachinegun::Update() {
    constexpr float fastest = 1400, shootingSeconds = 0.25f;
    const bool isShooting = Time::Now() - lastShownShot < shootingSeconds;
    // From rest to full speed takes half a second, and so does running down.
    turnSpeed = Toward(turnSpeed, isShooting ? fastest : 0, fastest * 2 * Time::Delta());
    if (turnSpeed > 0 && barrels)
        barrels->SetLocalRotation(barrels->LocalRotation() * Turn({0, 0, 1}, turnSpeed * Time::Delta()));
}

float WeaponSniper::Spread() const {
    return Gameplay::Current->ZoomState == CameraZoomState::Zoom ? currentSpread : widestSpread * 2;
}
