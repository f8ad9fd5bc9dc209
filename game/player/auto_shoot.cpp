/*
 * Fires for the player when an enemy comes within reach. Each frame Update passes a few gates,
 * picks a behaviour when the sub-type of the weapon has changed, and runs it. Guns and blades
 * press a button of their own and let go some time after the last contact; launchers and scoped
 * rifles lock a target, wait, and fire one shot. Both ways share isAutoFiring and lastTriggerTime:
 * for the first they mean a held button and the last contact, for the second a lock and its
 * beginning. The aim is the hit that the camera leaves in Gameplay.
 */
#include "game/player/auto_shoot.h"

#include <numbers>

#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/data/weapon_kinds.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/hp_bar_controller.h"
#include "game/match/gameplay.h"
#include "game/player/aim_indicators.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "game/weapons/melee_weapon.h"

COMPONENT(AutoShoot, groundLayerMask)

namespace {

// Its own, so that it never lets go of what the player holds, nor he of this.
constexpr int ownButton = 4, rightButton = 2;
constexpr float reachFromTheHip = 4;  // metres; farther off a rifle without its scope wastes its shots

LocalPlayerController& Player() { return *Gameplay::Current->LocalPlayer; }
const Object& Eye() { return *CameraFollowPlayer::Instance->mainCamera->object; }

float AngleBetween(Vec3 a, Vec3 b) {
    const float lengths = std::sqrt(Dot(a, a) * Dot(b, b));
    // A point on the very tip of the cone has no direction and counts as straight ahead.
    if (lengths < 1e-15f) return 0;
    // Rounding can lift the cosine a little past 1, where acos gives NaN.
    return std::acos(std::clamp(Dot(a, b) / lengths, -1.f, 1.f)) * 180 / std::numbers::pi_v<float>;
}

bool IsLivingEnemy(const Ref<IPlayerInGameplay>& player) {
    return player && player->LifeState == PlayerLifeState::Alive && player->TeamId != Player().TeamId;
}

}  // namespace

void AutoShoot::OnCreated() {
    GameEventHub::Register(GameEvent::Gameplay_Start_New_Game, {this, &AutoShoot::OnStartNewGame});
    GameEventHub::Register(GameEvent::Local_Player_Die, {this, &AutoShoot::OnLocalPlayerDie});
    GameEventHub::Register(GameEvent::User_Setting_Data_Changed, {this, &AutoShoot::ApplyUserSettings});
}

void AutoShoot::OnStartNewGame() {
    ForgetTarget();
    lastZoomMode = ZoomMode::None;
    ApplyUserSettings();
}

void AutoShoot::OnLocalPlayerDie() { ForgetTarget(); }

void AutoShoot::ApplyUserSettings() {
    const bool isWanted = UserSettingManager::Current->EnableAutoShoot != 0;
    // Once this is disabled Update no longer gets to let go of the button, so that comes first.
    if (!isWanted && isAutoFiring) Release();
    SetEnabled(isWanted);
}

void AutoShoot::Update() {
    // Player() dereferences LocalPlayer without a check, so this return must stay ahead of it.
    if (!Gameplay::Current->IsPlaying() || !Gameplay::Current->LocalPlayer) return;
    if (!Player().CanFire()) return ReleaseWhenLost();
    // Who hides chooses himself when to strike, since that ends it.
    if (!Player().IsNotFlying() || Player().IsLatent) {
        if (isAutoFiring) Release();
        return;
    }
    if (Player().CurrentWeapon->subItemType != currentSubType) SelectBehaviour();
    // A held button shoots as soon as the weapon is ready, so whoever holds it must look in between.
    if (isAutoFiring || Player().IsWeaponReady()) (this->*behaviour)();
}

void AutoShoot::SelectBehaviour() {
    const auto& config = *RemoteConfigManager::Config;
    const auto& weapon = *Player().CurrentWeapon;
    currentSubType = weapon.subItemType;
    const auto choose = [this](void (AutoShoot::*chosen)(), float range) {
        behaviour = chosen;
        fireRange = range;
    };
    const auto& kind = KindOf(currentSubType);
    switch (kind.attack) {
        case Attack::Gun:
            choose(&AutoShoot::GunBehaviour, weapon.Item->RE);
            if (kind.isForNearTargets) fireRange += config.ARSAAS;
            break;
        case Attack::Scope:
            // The range begins as that from the hip; SniperBehaviour sets 2000 when it sees the
            // scope in use.
            choose(&AutoShoot::SniperBehaviour, reachFromTheHip);
            shotDelay = config.TSDAS;
            SetCone(config.SSASS);
            break;
        case Attack::Blade:
            // MeleeWeapon::Reaches decides here, so fireRange and shotDelay keep what the last
            // weapon left.
            behaviour = &AutoShoot::MeleeBehaviour;
            break;
        case Attack::Blast:
            choose(&AutoShoot::LauncherBehaviour, kind.isThrown ? 20 : static_cast<float>(config.MRABAAS));
            shotDelay = kind.isDrawn ? config.TBDAS : config.TRDAS;
            SetCone(kind.isDrawn ? config.SSASB : config.SSASR);
            break;
        default:
            behaviour = &AutoShoot::NoBehaviour;
    }
    // If the scope is already up, None makes SniperBehaviour notice a change and set its range.
    lastZoomMode = ZoomMode::None;
    if (isAutoFiring) Release();
}

// ---- The fire button

void AutoShoot::Press() {
    isAutoFiring = true;
    // This runs in each frame with a target but presses once; the time below restarts the wait in
    // ReleaseWhenLost.
    if ((Gameplay::Current->FireButtonsHeld & ownButton) == 0)
        GameplayUi::Instance->OnFireButtonPressed(ownButton);
    lastTriggerTime = Time::Now();
}

void AutoShoot::Release() {
    ForgetTarget();
    GameplayUi::Instance->OnFireButtonReleased(ownButton);
}

void AutoShoot::ReleaseWhenLost() {
    const float delay = RemoteConfigManager::Config->TCASWEOMR;
    // With a delay of 0.2 s and an enemy last seen at 10.0 s the button stays down until 10.2 s,
    // so a target that slips away for a moment does not break the burst.
    if (isAutoFiring && Time::Now() - lastTriggerTime > delay) Release();
}

void AutoShoot::ForgetTarget() {
    isAutoFiring = false;
    lastTriggerTime = never;
    lockedTarget = nullptr;
}

void AutoShoot::FireOnce() {
    Player().StartFire(false);
    Player().EndFire();
    // Without a lock the next frame searches anew, and the next shot waits its full delay again.
    ForgetTarget();
}

// ---- Behaviours

void AutoShoot::GunBehaviour() { IsAimedEnemyInRange() ? Press() : ReleaseWhenLost(); }

void AutoShoot::MeleeBehaviour() {
    const auto blade = Player().CurrentWeapon.As<MeleeWeapon>();
    for (const auto& [name, enemy] : Gameplay::Current->Players) {
        if (IsLivingEnemy(enemy) && blade->Reaches(enemy)) return Press();
    }
    ReleaseWhenLost();
}

// It waits while the player aims an arrow himself.
void AutoShoot::LauncherBehaviour() {
    if (Player().GetIndicator(AimIndicators::Bow)->IsActive()) return ForgetTarget();
    if (!isAutoFiring) return SearchTarget();
    // The shot goes when the delay is over or the target slips out of cone or range, whichever
    // comes first: with a delay of 0.5 s and a target lost after 0.2 s, at 0.2 s.
    if (Time::Now() - lastTriggerTime < shotDelay && IsLockHeld()) return;
    if (!lockedTarget) return ForgetTarget();  // it has left the match
    // This moves the aim point to the depth of the target, but on the line of sight, not onto the
    // target itself.
    CameraFollowPlayer::Instance->ProjectAimHitPoint(lockedTarget->CenterPosition());
    FireOnce();
}

// While the player looks through the scope it chooses the moment; without a scope it is a gun.
void AutoShoot::SniperBehaviour() {
    const auto zoom = Gameplay::Current->CurrentZoomMode;
    // A change of zoom sets the range anew and drops what was locked with the old one; shooting
    // waits for the next frame.
    if (std::exchange(lastZoomMode, zoom) != zoom) {
        fireRange = zoom == ZoomMode::None ? reachFromTheHip : 2000;
        if (isAutoFiring) Release();
        return;
    }
    if (zoom == ZoomMode::None) return GunBehaviour();
    // CameraFollowPlayer::SetZoom reports Zoom only when its field of view has finished narrowing.
    if (Gameplay::Current->ZoomState != CameraZoomState::Zoom) return;
    if (!isAutoFiring) return SearchTarget();
    const bool isDue = Gameplay::Current->IsAimOnEnemy && Time::Now() - lastTriggerTime >= shotDelay;
    if (!isDue && IsLockHeld()) return;
    // The target has left cone or range before the shot was due. If it is dead or behind a wall it
    // is forgotten, else the shot goes at once.
    if (!isDue && !IsTargetSeen()) return ForgetTarget();
    if (zoom == ZoomMode::Zoom_Hold) return FireOnce();
    ForgetTarget();
    GameplayUi::Instance->OnFireButtonReleased(rightButton);  // which fires
}

// ---- Targets

// Of somebody who hides only so much is noticed.
float AutoShoot::ReachTo(const Ref<IPlayerInGameplay>& enemy) const {
    if (!enemy || !enemy->IsLatent) return fireRange;
    // A LatentRange of 6 and a factor of 0.5 give 3 m; a negative factor counts as 0.
    return enemy->LatentRange * std::max(RemoteConfigManager::Config->PRCSSL, 0.f);
}

// Measured from the shoulder. The camera looks past corners that stop the shot.
bool AutoShoot::IsAimedEnemyInRange() const {
    const auto& aim = Gameplay::Current->AimHit;
    // The hit is measured from the camera, whose local z is negative behind the shoulder: 12 m
    // from an eye at -4 counts as 8 m.
    const float distance = aim.distance + Eye().LocalPosition().z;
    return Gameplay::Current->IsAimOnEnemy && distance <= ReachTo(Gameplay::Current->AimedPlayer) &&
           !Physics::CastLine(Player().FirePoint->Position(), aim.point, {.layers = groundLayerMask});
}

/// No wall is between.
bool AutoShoot::IsInView(const IPlayerInGameplay& enemy) const {
    return !Physics::CastLine(Player().CenterPosition(), enemy.CenterPosition(), {.layers = groundLayerMask});
}

void AutoShoot::SearchTarget() {
    const auto lock = [this](const Ref<IPlayerInGameplay>& target) {
        lockedTarget = target;
        isAutoFiring = true;
        lastTriggerTime = Time::Now();
    };
    if (IsAimedEnemyInRange()) return lock(Gameplay::Current->AimedPlayer);
    const Vec3 own = Player().CenterPosition();
    // The first who passes is taken, in the order of Players, not the nearest. The ray cast of
    // IsInView comes last, after the cheaper tests.
    for (const auto& [name, enemy] : Gameplay::Current->Players) {
        if (!IsLivingEnemy(enemy)) continue;
        const Vec3 center = enemy->CenterPosition();
        const float reach = ReachTo(enemy);
        if (Length(center - own) > reach || !IsInCone(center)) continue;
        // The cone begins behind the camera, so it also holds points that lie at the camera's
        // back.
        if (Dot(Eye().Forward(), center - Eye().Position()) <= 0) continue;
        if (!IsInView(*enemy)) continue;
        // IsLockHeld compares with fireRange and not with ReachTo, so the reach to somebody hidden
        // has to be stored there.
        if (enemy->IsLatent) fireRange = reach;
        return lock(enemy);
    }
}

bool AutoShoot::IsLockHeld() const {
    if (!lockedTarget) return false;
    const Vec3 target = lockedTarget->CenterPosition();
    return Length(target - Player().CenterPosition()) <= fireRange && IsInCone(target);
}

// Others may have killed it, or it is behind a wall by now.
bool AutoShoot::IsTargetSeen() const { return IsLivingEnemy(lockedTarget) && IsInView(*lockedTarget); }

// x is how fast it opens, y how wide it is at the camera.
void AutoShoot::SetCone(Vec2 shape) {
    constexpr float length = 5.5f;
    // An opening of 0.3 gives atan(0.3 / 5.5), about 3.1 degrees. With y = 0.1 the tip then lies
    // 5.5 * 0.1 / 0.3 = 1.83 m behind the camera, where the cone has a radius of 0.1 m. An opening
    // of 0 must not reach the division.
    const float opening = CommonUtils::ScaleToRange(shape.x, 0, 0.3f);
    coneAngle = std::atan(opening / length) * 180 / std::numbers::pi_v<float>;
    coneStart = opening > 0 ? -length * shape.y / opening : 0;
}

bool AutoShoot::IsInCone(Vec3 point) const {
    const Vec3 tip = Eye().ToWorld({0, 0, coneStart});
    return AngleBetween(Eye().Forward(), point - tip) <= coneAngle;
}
