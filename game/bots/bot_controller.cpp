#include "game/bots/bot_controller.h"

#include "engine/data/format.h"
#include "engine/data/random.h"
#include "engine/time/delayed_call.h"
#include "game/bots/bot_brain.h"
#include "game/bots/bot_movement.h"
#include "game/bots/bot_weapons.h"
#include "game/core/game_event_hub.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay_controller.h"
#include "game/match/map_info.h"
#include "game/net/network_manager.h"
#include "game/player/ragdoll_controller.h"
#include "game/weapons/character_weapon_in_gameplay.h"

COMPONENT(BotController, playerAvatar, highlightEffect, centerPoint, firePoint, pointShowHpBar,
          pointShowDamage, aimPoint, bodyLayerMask, pushBackAngle, explosionPushBackAngle,
          explosionForceRange)

namespace {

constexpr float spawnSnap = 10;  // from where the server lets it begin to the ground

Vec3 OnGround(Vec3 place) { return Navigation::FindNearest(place, spawnSnap).value_or(place); }

}  // namespace

void BotController::OnCreated() {
    CenterPoint = centerPoint;
    FirePoint = firePoint;
    audioSource = object->Get<AudioSource>();
    brain = object->Get<BotBrain>();
    movement = object->Get<BotMovement>();
    weapons = object->Get<BotWeapons>();
    movement->landed.Add({this, &BotController::OnLanded});
    GameEventHub::Register(GameEvent::Gameplay_Over, {this, &BotController::OnGameplayOver});
}

void BotController::OnEnabled() {
    if (!CurrentWeapon) return;
    animationController->SetCharacterWeapon(PlayerData->CID, CurrentWeapon->subItemType,
                                            CurrentWeapon->weaponStyle, true);
}

// ---- Each frame

void BotController::Update() {
    if (GameplayController::State != GameplayState::Playing) return;
    if (LifeState != PlayerLifeState::Alive) return movement->Stop();
    movement->Watch();
    if (MapInfo::Instance && object->Position().y <= MapInfo::Instance->minHeight) TellFall();
    UseHealMachinesInRange();
    if (movement->IsOnMesh()) brain->Think();
}

/// The server lets it die.
void BotController::TellFall() {
    if (std::exchange(hasFallen, true)) return;
    const Vec3 place = object->Position();
    NetworkManager::Instance->SendDataToServer(
        NetworkKey::BotMoved, Request31{.N = Nickname, .TI = TeamId, .P = {place.x, place.y, place.z}}, {}, 5,
        1);
}

// ---- Spawn

Task<> BotController::SpawnAsync(std::string nickname, Vec3 position, Vec3 eulerAngles) {
    Nickname = std::move(nickname);
    TakePlayerData();
    const auto& speeds = RemoteConfigManager::Config->CRS;
    const int classIndex = PlayerData->CID - 1;
    if (classIndex >= 0 && classIndex < std::ssize(speeds)) PlayerData->RS = speeds[classIndex];
    if (MaxHp == 0) MaxHp = PlayerData->HP;
    object->SetActive(true);
    position = OnGround(position);
    object->SetPosition(position);
    LifeState = PlayerLifeState::Spawn_First_Time;

    const auto dressing = playerAvatar->ApplyAvatar(PlayerData);
    co_await dressing;
    playerAvatar->SetLobbyMode(false);
    playerAvatar->SetLookTarget(aimPoint);
    TakeBody(*playerAvatar);
    SetBodyLayer(std::countr_zero(bodyLayerMask));
    playerAvatar->Ragdoll()->SetCurrentLayer(bodyLayerMask);

    const auto equipping = Equip(this);
    co_await equipping;
    brain->Tune();
    weapons->Read();
    for (const auto& renderer : playerAvatar->object->GetAllBelow<MeshRenderer>())
        renderers.push_back(renderer);
    highlightEffect->Refresh();

    const bool isFriend = TeamId == GameplayController::LocalTeamId;
    object->name = Join(isFriend ? "Player: " : "Enemy: ", Nickname, " -",
                        NameOf(static_cast<ClassType>(PlayerData->CID)));
    BeginLife(position, eulerAngles);
}

void BotController::TakePlayerData() {
    PlayerData = NetworkManager::Instance->PlayersInRoom.at(Nickname);
    TeamId = PlayerData->TI;
}

void BotController::Respawn(const std::string&, Vec3 position, Vec3 eulerAngles) {
    CancelCalls({this, &BotController::HideDeadBody});
    StopRoutines(this);
    TakePlayerData();
    object->SetActive(true);
    playerAvatar->Ragdoll()->SetRagdoll(false);
    animationController->Reset();
    BeginLife(position, eulerAngles);
    if (GameplayController::State == GameplayState::GameOver) return OnGameplayOver();
    animationController->ClearDeath();
}

// Whole again, with its main weapon in hand.
void BotController::BeginLife(Vec3 position, Vec3 eulerAngles) {
    LifeState = PlayerLifeState::Alive;
    Hp = static_cast<float>(MaxHp);
    ShieldHp = 0;
    MaxShieldHp = -1;
    hasFallen = false;
    movement->BeginLife(position);
    object->SetRotation(FromAngles(eulerAngles));
    brain->BeginLife();
    ShowHands(true);
    weapons->BeginLife();
    CurrentFlyState = FlyState::Idle;
    animationController->SetFlyState(FlyState::Idle, 0, 0);
    animationController->SetFalling(false);
    SetSolid(true);
    playerEffects->object->SetActive(true);
    playerEffects->HideAll();
    highlightEffect->SetEnabled(TeamId != GameplayController::LocalTeamId);
    StartSpawnProtection();
}

void BotController::OnGameplayOver() {
    if (LifeState != PlayerLifeState::Alive) return;
    CancelCalls(this);
    movement->Stop();
    ShowHands(false);
    const auto result = NetworkManager::Instance->MatchResultRespondData;
    animationController->PlayGameOver(TeamId, result ? *result : Respond53());
}

void BotController::ShowHands(bool visible) {
    RightHandPoint->SetActive(visible);
    LeftHandPoint->SetActive(visible);
}

// ---- What the server tells

bool BotController::TakeHit(const Respond37& hit, const Ref<IPlayerInGameplay>& attacker, bool fromEnemy) {
    const float before = Hp;
    if (IPlayerInGameplay::TakeHit(hit, attacker, fromEnemy)) return true;
    if (LifeState == PlayerLifeState::Alive && Hp != before) brain->OnHurt();
    return false;
}

void BotController::PlayFootstepSound() {
    if (movement->IsMoving() && !movement->IsFlying() && !IsSpinning)
        PlayStep(RemoteConfigManager::Config->OPRSV);
}

// ---- Death

void BotController::Die(const Ref<CharacterWeaponInGameplay>& killerWeapon, Vec3 hitPosition) {
    ++DeathCount;
    StopRoutines(this);
    CancelCalls(this);
    EndSpawnProtection();
    SetSolid(false);
    movement->EndLife();
    ShowHands(false);
    playerEffects->object->SetActive(false);
    highlightEffect->SetEnabled(false);
    if (!FallByBlast(*playerAvatar, killerWeapon, hitPosition)) {
        if (!movement->IsFlying()) movement->Fall();
        CallAfter(2, {this, &BotController::HideDeadBody});
        const bool isShot = LifeState == PlayerLifeState::Die_By_Shoot;
        animationController->PlayDeath(isShot ? 0 : -1, static_cast<float>(Random::Between(1, 14)));
    }
    RespawnCountdown();
}

void BotController::HideDeadBody() {
    if (LifeState != PlayerLifeState::Alive) object->SetActive(false);
}

Task<> BotController::RespawnCountdown() {
    const auto& config = *RemoteConfigManager::Config;
    co_await Seconds(config.CRT + static_cast<float>(config.DCRT));
    if (GameplayController::State != GameplayState::Playing) co_return;
    const auto& places = NetworkManager::Instance->SpawnPositions;
    const auto place = places.find(Nickname);
    if (place != places.end() && place->second)
        Respawn(Nickname, OnGround(place->second->Position), place->second->Rotation);
}
