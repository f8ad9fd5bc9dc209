#include "game/match/skill_objects.h"

#include "engine/data/lookup.h"
#include "engine/data/text.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/pool_manager.h"
#include "game/data/game_data.h"
#include "game/data/skill_records.h"
#include "game/match/gameplay_controller.h"
#include "game/player/camera_follow_player.h"
#include "game/weapons/bullet.h"
#include "game/weapons/machine_heal.h"
#include "game/weapons/snare.h"

COMPONENT(SkillObjects)

namespace {

template <class T>
Ref<T> Throw(const Ref<Object>& original, Vec3 position, Vec3 forward) {
    const auto thrown = PoolManager::GetPooledComponent(original->Get<T>());
    thrown->object->SetPosition(position);
    thrown->object->SetRotation(Look(forward));
    thrown->object->SetActive(true);
    return thrown;
}

Ref<MachineHeal> StandingMachineOf(const std::string& owner) {
    const auto machine = Lookup(Gameplay::Current->MachineHeals, owner);
    return machine && machine->IsActive ? machine : nullptr;
}

}  // namespace

void SkillObjects::OnCreated() {
    Instance = this;
    using Things = SkillObjects;
    GameplayController::Instance->AddNetworkHandlers(
        {{NetworkKey::MachineHealPlaced, {this, &Things::OnMachineHealPosition}},
         {NetworkKey::MachineHealHit, {this, &Things::OnMachineHealHit}},
         {NetworkKey::MachineHealed, {this, &Things::OnMachineHealHealed}},
         {NetworkKey::SnarePlaced, {this, &Things::OnSnarePosition}},
         {NetworkKey::SnareRemoved, {this, &Things::OnSnareRemoved}}});
}

void SkillObjects::RemoveThoseOf(const std::string& owner) {
    if (const auto machine = Lookup(Gameplay::Current->MachineHeals, owner)) machine->ResetModel();
    Gameplay::Current->MachineHeals.erase(owner);
    Gameplay::Current->MachineHealPositions.erase(owner);
    if (const auto snare = Lookup(Gameplay::Current->Snares, owner))
        PoolManager::ReturnPooledComponent(snare);
    Gameplay::Current->Snares.erase(owner);
    Gameplay::Current->SnarePositions.erase(owner);
}

// ---- Throwing. A player has only one of each. A program that was started anew may number the next one as
// the last, whose place is forgotten therefore.

Task<SkillPlacement> SkillObjects::ThrowMachineHealAsync(Ref<IPlayerInGameplay> player, int level,
                                                         int machineId) {
    Gameplay::Current->MachineHealPositions.erase(player->Nickname);
    return ThrowMachineHealAtAsync(player, level, machineId, CameraFollowPlayer::Instance->object->Forward(),
                                   player->FirePoint->Position());
}

Task<SkillPlacement> SkillObjects::ThrowMachineHealAtAsync(Ref<IPlayerInGameplay> player, int level,
                                                           int machineId, Vec3 forward, Vec3 position) {
    if (const auto last = Lookup(Gameplay::Current->MachineHeals, player->Nickname)) last->ResetModel();
    co_await Until([] { return bool(GameData::MachineHealPrefabLoaded); });
    Throw<MachineHeal>(GameData::MachineHealPrefabLoaded, position, forward)
        ->Initialize(player, level, machineId);
    co_return SkillPlacement{position, forward,
                             Vec3{static_cast<float>(level), static_cast<float>(machineId), 0}};
}

Task<SkillPlacement> SkillObjects::ThrowSnareAsync(Ref<IPlayerInGameplay> player, int snareId) {
    Gameplay::Current->SnarePositions.erase(player->Nickname);
    co_await Until([] { return bool(GameData::SnarePrefabLoaded); });
    const auto position = player->FirePoint->Position();
    const auto forward = CameraFollowPlayer::Instance->object->Forward();
    Throw<Snare>(GameData::SnarePrefabLoaded, position, forward)->Initialize(player, snareId);
    co_return SkillPlacement{position, forward, Vec3{static_cast<float>(snareId), 0, 0}};
}

Task<> SkillObjects::PlaceMachineHealForPlayer(Ref<IPlayerInGameplay> player, SkillPlacement placement) {
    const auto [position, forward, numbers] = placement;
    const auto throwing = ThrowMachineHealAtAsync(player, static_cast<int>(numbers.x),
                                                  static_cast<int>(numbers.y), forward, position);
    co_await throwing;
}

Task<> SkillObjects::PlaceSnareForPlayer(Ref<IPlayerInGameplay> player, SkillPlacement placement) {
    if (const auto last = Lookup(Gameplay::Current->Snares, player->Nickname)) {
        Gameplay::Current->Snares[player->Nickname] = nullptr;
        last->Deactivate();
    }
    co_await Until([] { return bool(GameData::SnarePrefabLoaded); });
    const auto [position, forward, numbers] = placement;
    Throw<Snare>(GameData::SnarePrefabLoaded, position, forward)
        ->Initialize(player, static_cast<int>(numbers.x));
}

// ---- What the server tells of them. Some were thrown before the player came into the match, or while his
// connection was lost: they never fly here, and are put where they lie.

constexpr float longestFlight = 3;  // seconds

void SkillObjects::OnMachineHealPosition(const MachineHealPlacedNews& landed) {
    const auto told = Gameplay::Current->MachineHealPositions[landed.N] = Share(landed);
    if (const auto machine = StandingMachineOf(landed.N)) machine->ApplyServerPosition(landed);
    healthLeft[landed.N] = landed.H;
    CallAfter(longestFlight, {this, [this, told] { PlaceUnseenMachineHeal(told); }});
}

Task<> SkillObjects::PlaceUnseenMachineHeal(Shared<MachineHealPlacedNews> landed) {
    const auto owner = Gameplay::Current->FindPlayer(landed->N);
    const bool isWaiting = Lookup(Gameplay::Current->MachineHealPositions, landed->N) == landed;
    if (!owner || !isWaiting || healthLeft[landed->N] < 1) co_return;
    const Vec3 place =
        CommonUtils::ParseStringToVector3(landed->P, PositionParseSite::MachineHealSyncPosition);
    constexpr Vec3 above{0, 1, 0}, down{0, -1, 0.1f};
    const auto& levels = GameData::SkillData.at(static_cast<int>(SkillType::Machine_Heal))->LevelInfo;
    const int highest = static_cast<int>(levels.size()) - 1;  // the server has told how much it had
    const auto throwing = ThrowMachineHealAtAsync(owner, highest, landed->I, down, place + above);
    co_await throwing;
    co_await Until([&] { return bool(StandingMachineOf(landed->N)); });
    StandingMachineOf(landed->N)->ApplyDamage(std::to_string(healthLeft[landed->N]), nullptr);
}

void SkillObjects::OnMachineHealHit(const MachineHealHitNews& hit) {
    const auto machine = StandingMachineOf(hit.E);
    int left = 0;
    if (!machine) {
        if (ReadNumber(hit.H, left)) healthLeft[hit.E] = left;
        return;
    }
    constexpr auto site = PositionParseSite::GameplayControllerOnOtherBulletHitMachineHeal;
    if (const auto bullet = Gameplay::Current->Flying.FindBullet(hit.N, hit.I))
        bullet->ReplayHitObject(machine->object, CommonUtils::ParseStringToVector3(hit.SP, site));
    machine->ApplyDamage(hit.H, Gameplay::Current->FindPlayer(hit.N));
}

void SkillObjects::OnMachineHealHealed(const MachineHealedNews& heal) {
    const auto machine = StandingMachineOf(heal.E);
    if (!machine) healthLeft[heal.E] = heal.HE;
    const auto player = Gameplay::Current->FindPlayer(heal.N);
    if (player) machine ? machine->ApplyHealResult(player, heal) : player->HealByMachine(heal.HP);
}

void SkillObjects::OnSnarePosition(const SnarePlacedNews& landed) {
    unconfirmed.erase(landed.N);
    const auto told = Gameplay::Current->SnarePositions[landed.N] = Share(landed);
    if (const auto snare = Lookup(Gameplay::Current->Snares, landed.N)) snare->ApplyServerPosition(landed);
    CallAfter(longestFlight, {this, [this, told] { PlaceUnseenSnare(told); }});
}

void SkillObjects::PlaceUnseenSnare(const Shared<SnarePlacedNews>& landed) {
    const auto owner = Gameplay::Current->FindPlayer(landed->N);
    const auto isWaiting = [&] { return Lookup(Gameplay::Current->SnarePositions, landed->N) == landed; };
    if (!owner || !isWaiting()) return;
    if (const auto last = Lookup(Gameplay::Current->Snares, landed->N)) {
        last->ApplyServerPosition(*landed);
        if (!isWaiting()) return;
        PoolManager::ReturnPooledComponent(last);  // it is an earlier one
    }
    const Vec3 place = CommonUtils::ParseStringToVector3(landed->P, PositionParseSite::SnareSyncPosition1);
    const Vec3 up = Unit(CommonUtils::ParseStringToVector3(landed->R, PositionParseSite::SnareSyncPosition2));
    PlaceSnareForPlayer(owner, {place + up, -up, Vec3{static_cast<float>(landed->I), 0, 0}});
}

void SkillObjects::OnSnareRemoved(const SnareRemovedNews& removed) {
    Gameplay::Current->SnarePositions.erase(removed.N);
    RemoveSnare(removed);
}

/// A device that was held up sees the throw only afterwards.
Routine SkillObjects::RemoveSnare(SnareRemovedNews removed) {
    for (const double end = Time::Now() + longestFlight; Time::Now() < end; co_await NextFrame()) {
        const auto snare = Lookup(Gameplay::Current->Snares, removed.N);
        if (!snare || !snare->HasId(removed.Id)) continue;
        Gameplay::Current->Snares[removed.N] = nullptr;
        co_return;
    }
}

void SkillObjects::CatchUp() {
    unconfirmed.clear();
    for (const auto& [owner, snare] : Gameplay::Current->Snares) {
        if (snare && owner != NetworkManager::PlayerData->N) unconfirmed.insert(owner);
    }
    CancelCalls({this, &SkillObjects::RemoveUnconfirmed});
    CallAfter(longestFlight, {this, &SkillObjects::RemoveUnconfirmed});
}

void SkillObjects::RemoveUnconfirmed() {
    for (const auto& owner : std::exchange(unconfirmed, {})) {
        if (const auto snare = Lookup(Gameplay::Current->Snares, owner))
            PoolManager::ReturnPooledComponent(snare);
    }
}
