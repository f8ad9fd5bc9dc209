/*
 * Takes the hero from spawn to death. SpawnAsync and Respawn both go through Place, which ends all
 * that was going on, and BeginOwnLife, which starts him afresh. Damage arrives by TakeHit and
 * TakeFallDamage: the base class applies it and answers whether he died, and then TellDeath
 * informs the screen and the rest of the game. A hit that he survives goes to FeelHit instead.
 */
#include "engine/device/device.h"
#include "game/common/common_utils.h"
#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/countdown_respawn_popup.h"
#include "game/match/gameplay.h"
#include "game/match/tell.h"
#include "game/net/network_manager.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "game/player/move_reporter.h"
#include "game/ui/ui_manager.h"
#include "game/weapons/effect_controller.h"

// ---- Spawn

Task<> LocalPlayerController::SpawnAsync(std::string nickname, Vec3 position, Vec3 eulerAngles) {
    object->SetActive(true);
    object->name = "Local Player: " + nickname;
    Nickname = std::move(nickname);
    LifeState = PlayerLifeState::Spawn_First_Time;
    PlayerData = NetworkManager::PlayerData;
    TeamId = PlayerData->TI;
    deathCount = PlayerData->ScoreLastBattle->D;  // he may have played before the program was started anew
    Place(position, eulerAngles);

    const auto camera = CameraFollowPlayer::Instance;
    const auto dressing = Dress(this, camera ? camera->aimPoint : nullptr);
    // The wing is there only once he is dressed, and ReadWing would take a hero without one for
    // unable to fly.
    co_await dressing;
    flight->ReadWing();
    skills->ReadSkills();
    BeginOwnLife();
}

void LocalPlayerController::Respawn(const std::string&, Vec3 position, Vec3 eulerAngles) {
    object->SetActive(true);
    Place(position, eulerAngles);
    for (const auto& weapon : Weapons) {
        // All weapons are put away and reset; BeginOwnLife then takes the first in hand.
        weapon->object->SetActive(false);
        weapon->ResetState();
    }
    if (PlayerData->CID == static_cast<int>(ClassType::Assassin)) SetLatent(false, false);
    BeginOwnLife();
    // The end of the match passes over a dead hero, so it is made up for here. It has to follow
    // BeginOwnLife, because OnGameplayOver returns at once unless he is alive.
    if (Gameplay::Current->State == GameplayState::GameOver) OnGameplayOver();
}

// Nothing of the life before goes on.
void LocalPlayerController::Place(Vec3 position, Vec3 eulerAngles) {
    StopAll();
    Teleport(position, FromAngles(eulerAngles));
    facingEulerAngles = eulerAngles;
    // Otherwise the height from the life before would still stand as the start of a fall.
    fallStartHeight = position.y;
    LeaveZone();
    // Cleared after the move, so that no sample from the old place is sent; BeginOwnLife records
    // the first new one.
    reporter->Clear();
}

// Whole again, with the first weapon in hand.
void LocalPlayerController::BeginOwnLife() {
    body->fade->SetOpacity(1);
    BeginLife();
    object->GetBelow<ModelAnimator>()->isSeen = true;  // in a moment, and no longer as he died
    if (!Weapons.empty()) Hold(Weapons[0], true);
    reporter->RecordMoveSample(Urgency::SentNow);
}

// ---- What the server tells

bool LocalPlayerController::TakeHit(const PlayerHitNews& hit, const Ref<IPlayerInGameplay>& attacker,
                                    bool fromEnemy) {
    if (!CanDie()) return false;
    if (IPlayerInGameplay::TakeHit(hit, attacker, fromEnemy)) {
        TellDeath(hit);
        return true;
    }
    // Other hits still count in the base class, but cause no hit marker, vibration or blow to the
    // wing.
    if (!fromEnemy) return false;
    const bool isPoison = hit.F == HitKind::ByBite;  // which comes from nowhere
    FeelHit(isPoison ? nullptr : attacker);
    if (hit.B != BodyPart::None && UserSettingManager::Current->EnableVibrate != 0) Device::Vibrate();
    return false;
}

void LocalPlayerController::FeelHit(const Ref<IPlayerInGameplay>& attacker) {
    if (attacker) {
        // Levelled, so an attacker on a roof shows in the same direction as one standing below
        // him.
        const Vec3 toAttacker = Level(attacker->RootTransform()->Position() - object->Position());
        Tell(&GameplayUi::UpdateHp, TurnBetween(toAttacker, object->Forward(), {0, 1, 0}), true);
    } else {
        ShowHp();
    }
    // A hit keeps a folded wing from opening for a while. In forward flight the blow below acts
    // instead; KnockOut itself refuses in the other states.
    if (!IsImmortal && CurrentFlyState == FlyState::Idle) {
        Tell(&GameplayUi::StartWingCooldown, RemoteConfigManager::Config->WCDWTD);
    }
    flight->KnockOut(WingLockState::Lock_By_Bullet);
}

bool LocalPlayerController::TakeFallDamage(int hp) {
    // Read before the base class is called, as that may change LifeState.
    const bool hasFallen = LifeState == PlayerLifeState::Wait_To_Die;
    if (!IPlayerInGameplay::TakeFallDamage(hp)) return false;
    // Who has killed him while the connection was lost is not known.
    hasFallen ? TellDeath(nullptr) : TellDeath(PlayerHitNews());
    return true;
}

void LocalPlayerController::SetHp(float hp) {
    // With a maximum of 100, a value of 120 becomes 100. This also limits what Tenacity gives.
    IPlayerInGameplay::SetHp(std::min(hp, static_cast<float>(MaxHp)));
}

void LocalPlayerController::ShowHp() { Tell(&GameplayUi::UpdateHp, 0.f, false); }

void LocalPlayerController::Gallop(bool gallops) {
    gallopSpeed = gallops ? RemoteConfigManager::Config->MGS : -1;
}

void LocalPlayerController::ReloadWeapon(int weaponId, float reloadTime) {
    // An answer for a weapon that is no longer in hand is dropped.
    if (!CurrentWeapon || CurrentWeapon->WeaponIndex != weaponId) return;
    IPlayerInGameplay::ReloadWeapon(weaponId, reloadTime);
    reporter->RecordAction(SyncSpecialKey::Position_Reload_Ammo, Urgency::Kept,
                           "&" + CommonUtils::FormatFloat(reloadTime));
}

// ---- Death

void LocalPlayerController::Die(const Ref<CharacterWeaponInGameplay>& killerWeapon, Vec3 hitPosition) {
    ++deathCount;
    reporter->Clear();
    EndLife();
    // A release timer still running could set the dead hero flying again.
    flight->ForgetBlows();
    indicators->Reset();
    StandStill();
    SetOpacity(1);  // also who was hidden is seen to fall
    ShowDeath(killerWeapon, hitPosition);
}

void LocalPlayerController::HideDeadBody() {
    IPlayerInGameplay::HideDeadBody();
    // If he already lives again when the body is hidden, the input belongs to the new life and
    // must stay.
    if (LifeState != PlayerLifeState::Alive) moveInput = moveVelocity = {};
}

void LocalPlayerController::TellDeath(Any hit) {
    ShowHp();
    // The popup is left out while the UI is not ready, but the event below is sent in either case.
    if (UiManager::isReady) UiManager::Instance->ShowPopup<CountdownRespawnPopup>({.data = hit});
    GameEventHub::Trigger(GameEvent::Local_Player_Die);
}
