#include "game/bots/bot_controller.h"

#include "engine/data/format.h"
#include "engine/time/delayed_call.h"
#include "game/common/common_utils.h"
#include "game/core/game_event_hub.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay_controller.h"
#include "game/match/map_info.h"
#include "game/match/tell.h"
#include "game/net/network_manager.h"
#include "game/player/ragdoll_controller.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "game/weapons/effect_controller.h"

COMPONENT(BotController, playerAvatar, botAgent, movement, playerDetector, highlightEffect, centerPoint,
          firePoint, pointShowHpBar, pointShowDamage, aimVisualize, playerEffects, bodyLayerMask, groundLayer,
          HidableLayers, hideSensitivity, pushBackAngle, explosionPushBackAngle, explosionForceRange)

namespace {

constexpr float spawnSnap = 10;  // from where the server lets it begin to the ground

Vec3 OnGround(Vec3 place) { return Navigation::FindNearest(place, spawnSnap).value_or(place); }

}  // namespace

void BotController::OnCreated() {
    CenterPoint = centerPoint;
    FirePoint = firePoint;
    audioSource = object->Get<AudioSource>();
    movement->SetEnabled(false);
    movement->foundGround.Add({this, &BotController::Land});
    GameEventHub::Register(GameEvent::Gameplay_Over, {this, &BotController::OnGameplayOver});
}

void BotController::OnEnabled() {
    if (!CurrentWeapon) return;
    animationController->SetCharacterWeapon(PlayerData->CID, CurrentWeapon->subItemType,
                                            CurrentWeapon->weaponStyle, true);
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
    SpawnPosition = OnGround(position);
    object->SetPosition(SpawnPosition);
    LifeState = PlayerLifeState::Spawn_First_Time;

    const auto dressing = playerAvatar->ApplyAvatar(PlayerData);
    co_await dressing;
    playerAvatar->SetLobbyMode(false);
    playerAvatar->SetLookTarget(aimVisualize);
    TakeBody(*playerAvatar);
    SetBodyLayer(std::countr_zero(bodyLayerMask));
    playerAvatar->Ragdoll()->SetCurrentLayer(bodyLayerMask);

    const auto equipping = Equip(this);
    co_await equipping;
    ReadWeapons();
    for (const auto& renderer : playerAvatar->object->GetAllBelow<MeshRenderer>())
        renderers.push_back(renderer);
    highlightEffect->Refresh();

    const bool isFriend = TeamId == GameplayController::LocalTeamId;
    object->name = Join(isFriend ? "Player: " : "Enemy: ", Nickname, " -",
                        NameOf(static_cast<ClassType>(PlayerData->CID)));
    ApplyLevelConfig();
    BeginLife(SpawnPosition, eulerAngles);
    DodgeRoutine();
    if (playStyle == BotPlayStyle::Sniper) StuckWatch();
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
    movement->SetEnabled(false);
    pushedBackType = PushBackType::None;
    botAgent->SetEnabled(true);
    if (!botAgent->Warp(position)) object->SetPosition(position);
    object->SetRotation(FromAngles(eulerAngles));
    aim_ = CenterPosition() + object->Forward() * 5;
    RestoreRunSpeed();

    Hp = static_cast<float>(MaxHp);
    ShieldHp = 0;
    MaxShieldHp = -1;
    EscapeRequested = escaping = false;
    escapeChance = botConfig.ET;
    CurrentTarget.reset();
    SpinDelay = IsSpinning = ChaseBusy = false;
    ShowHands(true);
    for (const auto& weapon : Weapons) weapon->object->SetActive(false);
    if (!Weapons.empty()) TakeInHand(MainWeaponIndex, true);
    CurrentFlyState = FlyState::Idle;
    animationController->SetFlyState(FlyState::Idle, 0, 0);
    animationController->SetFalling(false);
    SetBodyCollidersEnabled(true);
    playerEffects->object->SetActive(true);
    playerEffects->HideAll();
    highlightEffect->SetEnabled(TeamId != GameplayController::LocalTeamId);
    LifeState = PlayerLifeState::Alive;
    StartSpawnProtection();
}

void BotController::OnGameplayOver() {
    if (LifeState != PlayerLifeState::Alive) return;
    CancelCalls(this);
    botAgent->ResetPath();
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
    if (LifeState != PlayerLifeState::Alive) return false;
    if (Hp != static_cast<float>(hit.HP)) {
        if (hit.HP < MaxHp) EndSpawnProtection();
        SetHp(static_cast<float>(hit.HP));
        if (MaxShieldHp > 0) LoseShield();
        TakeTarget();
        CheckEscapeOnDamage();
        if (!CurrentTarget) SetDestination(object->Position() - object->Forward());
    } else if (fromEnemy) {
        ShieldHp -= static_cast<float>(hit.D);
        if (ShieldHp <= 0) LoseShield();
    }
    if (Hp > 0) return false;
    LifeState = PlayerLifeState::Die_By_Shoot;
    const auto site = PositionParseSite::BotControllerTakeDamageFromBullet;
    Die(true, WeaponBehind(hit, attacker),
        hit.SP.empty() ? CenterPosition() : CommonUtils::ParseStringToVector3(hit.SP, site));
    return true;
}

bool BotController::TakeFallDamage(int hp) {
    if (LifeState != PlayerLifeState::Alive && LifeState != PlayerLifeState::Wait_To_Die) return false;
    SetHp(static_cast<float>(hp));
    if (hp >= 1) return false;
    LifeState = PlayerLifeState::Die_By_Falling;
    Die(false, nullptr, {});
    return true;
}

void BotController::SetHp(float hp) {
    MaxHp = std::max(MaxHp, static_cast<int>(hp));
    Hp = std::max(hp, 0.f);
    if (Hp >= static_cast<float>(MaxHp) / 2) PlayerEffects::Show(playerEffects->tenacityFx, false);
}

void BotController::LoseShield() {
    MaxShieldHp = -1;
    ShieldHp = 0;
    PlayerEffects::Show(playerEffects->gunnerShieldFx, false);
}

void BotController::Heal(int sourceKey, int itemId, float hp, bool flag) {
    if (LifeState != PlayerLifeState::Alive) return;
    ShowItemHeal(sourceKey, flag, playerEffects->object);
    SetHp(hp);
    constexpr int antidote = 93;
    if (itemId != antidote) return;
    EndBuff(BuffType::Debuff_Poison);
    EndBuff(BuffType::Debuff_Weaken_Point);
    PlayerEffects::Show(playerEffects->poisonFx, false);
    PlayerEffects::Show(playerEffects->weakenFx, false);
}

void BotController::HealByMachine(int hp) {
    if (LifeState != PlayerLifeState::Alive) return;
    Tell(&EffectController::PlayHealByMachineHeal, object->Position(), Ref<Object>(playerEffects->object));
    SetHp(static_cast<float>(hp));
}

void BotController::HealBySkill(int hp) {
    if (LifeState != PlayerLifeState::Alive) return;
    Tell(&EffectController::PlayHealByGuardian, object->Position(), Ref<Object>(playerEffects->object));
    PlaySound(SoundId::use_skill_heal);
    SetHp(static_cast<float>(std::min(hp, MaxHp)));
}

// ---- Death

void BotController::Die(bool isShot, const Ref<CharacterWeaponInGameplay>& killerWeapon, Vec3 hitPosition) {
    ++DeathCount;
    StopRoutines(this);
    CancelCalls(this);
    EndSpawnProtection();
    SetBodyCollidersEnabled(false);
    botAgent->SetEnabled(false);
    ShowHands(false);
    playerEffects->object->SetActive(false);
    highlightEffect->SetEnabled(false);
    if (!FallByBlast(*playerAvatar, killerWeapon, hitPosition)) {
        if (!IsFlying()) Fly({});
        CallAfter(2, {this, &BotController::HideDeadBody});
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
