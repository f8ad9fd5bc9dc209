/*
 * Turns the camera towards a target while the local player aims or fires. Each late update checks
 * that assistance is possible, picks the profile of the weapon in hand, looks for one target and
 * hands the angles to CameraFollowPlayer. An enemy under the crosshair is tried alone; otherwise a
 * ray from the camera looks for assist colliders. Both ways require the target to lie within the
 * profile's distances and to be free of obstacles. Nothing happens before a new game has started,
 * since the camera is fetched then.
 */
#include "game/player/aim_assist.h"

#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/data/weapon_kinds.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/hp_bar_controller.h"
#include "game/match/gameplay.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"

COMPONENT(AimAssist, aimAssistColliderLayer, obstacleLayer)

void AimAssist::OnCreated() {
    GameEventHub::Register(GameEvent::Gameplay_Start_New_Game, {this, &AimAssist::OnStartNewGame});
    GameEventHub::Register(GameEvent::User_Setting_Data_Changed, {this, &AimAssist::ApplyUserSettings});
}

void AimAssist::OnStartNewGame() {
    mainCamera = CameraFollowPlayer::Instance->mainCamera->object;
    ApplyUserSettings();
}

void AimAssist::ApplyUserSettings() { isEnabled = UserSettingManager::Current->EnableAimAssist != 0; }

void AimAssist::LateUpdate() {
    const auto& player = Gameplay::Current->LocalPlayer;
    if (!isEnabled || !mainCamera || !Gameplay::Current->IsPlaying() || !player ||
        player->LifeState != PlayerLifeState::Alive || player->IsHoldingMeleeWeapon || !player->CurrentWeapon)
        return;
    // The profiles are searched only when the weapon type changes; a missing one is remembered as
    // null.
    if (const auto weapon = player->CurrentWeapon->subItemType; weapon != currentSubType) {
        currentSubType = weapon;
        currentProfile = ProfileOf(weapon);
    }
    if (!currentProfile || !IsAiming()) return;
    const Target target = Find();
    if (!target.point) return;
    const Vec3 way = target.point->Position() - mainCamera->Position();
    // The level of the target, 1 or 2, is the index of the strength.
    CameraFollowPlayer::Instance->SteerTowards(ToAngles(Look(way)), currentProfile->AAS[target.level]);
}

// None when neither the weapon nor all weapons together have a whole one.
const AAD* AimAssist::ProfileOf(SubItemType weapon) const {
    const auto& profiles = RemoteConfigManager::Config->AAD;
    // The weapon's own profile wins wherever it stands in the list, as the general type is tried
    // only after a full search. The sizes guarantee that D[3] and AAS[2] exist.
    for (const auto type : {weapon, SubItemType::Region_Equipment}) {
        for (const auto& profile : profiles) {
            if (profile.WT == type && profile.D.size() >= 4 && profile.AAS.size() >= 3) return &profile;
        }
    }
    return nullptr;
}

bool AimAssist::IsAiming() const {
    // A blast weapon counts as aiming even without zoom or a held button.
    return Gameplay::Current->CurrentZoomMode != ZoomMode::None || Gameplay::Current->FireButtonsHeld != 0 ||
           KindOf(currentSubType).attack == Attack::Blast;
}

AimAssist::Target AimAssist::Find() {
    // When the aimed enemy is latent, too near, too far or hidden, there is no second try with the
    // ray.
    return Gameplay::Current->IsAimOnEnemy ? FindAimedEnemy() : FindAhead();
}

AimAssist::Target AimAssist::FindAimedEnemy() const {
    const auto& enemy = Gameplay::Current->AimedPlayer;
    if (!enemy || enemy->IsLatent) return {};
    const Vec3 center = enemy->CenterPosition();
    return IsNear(center) && IsTargetVisible(center) ? Target{enemy->CenterPoint, 2} : Target();
}

AimAssist::Target AimAssist::FindAhead() {
    Physics::CastRayThrough(mainCamera->Position(), mainCamera->Forward(), 1000, hits,
                            {.layers = aimAssistColliderLayer, .triggers = true});
    for (const auto& hit : hits) {
        // The camera hangs behind the player: with a local z of -4, hits closer than 4 units are
        // passed over.
        const bool isBehindPlayer = hit.distance < -mainCamera->LocalPosition().z;
        const Ref<Object> point = hit.collider->object;
        if (!isBehindPlayer && IsNear(point->Position()) && IsTargetVisible(point->Position()))
            return {point, 1};
    }
    return {};
}

bool AimAssist::IsNear(Vec3 target) const {
    const float distance = Length(target - Gameplay::Current->LocalPlayer->CenterPosition());
    // Both limits are exclusive and measured from the player, not the camera. With D[0] = 2 and
    // D[3] = 40, a target at 2 or 40 is refused and one at 3 accepted.
    return distance > currentProfile->D[0] && distance < currentProfile->D[3];
}

bool AimAssist::IsTargetVisible(Vec3 target) const {
    const CastFilter obstacles{.layers = obstacleLayer};
    // The way must be free from the muzzle as well as from the camera, which see past different
    // corners.
    return !Physics::CastLine(Gameplay::Current->LocalPlayer->FirePoint->Position(), target, obstacles) &&
           !Physics::CastLine(mainCamera->Position(), target, obstacles);
}
