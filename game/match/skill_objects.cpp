// The heal machines and snares of a match.

#include "game/data/game_data.h"
#include "game/match/gameplay_controller.h"
#include "game/player/camera_follow_player.h"
#include "game/weapons/machine_heal.h"
#include "game/weapons/snare.h"

namespace {

template <class T>
Ref<T> Throw(const Ref<Object>& original, Vec3 position, Vec3 forward) {
    const auto thrown = PoolManager::GetPooledComponent(original->Get<T>());
    thrown->object->SetPosition(position);
    thrown->object->SetRotation(Look(forward));
    thrown->object->SetActive(true);
    return thrown;
}

void EndMachineOf(const IPlayerInGameplay& player) {
    const auto machine = GameplayController::MachineHeals.find(player.Nickname);
    if (machine != GameplayController::MachineHeals.end() && machine->second) machine->second->ResetModel();
}

void EndSnareOf(const IPlayerInGameplay& player) {
    const auto snare = GameplayController::Snares.find(player.Nickname);
    if (snare != GameplayController::Snares.end() && snare->second)
        std::exchange(snare->second, nullptr)->Deactivate();
}

}  // namespace

void GameplayController::RegisterMachineHeal(const Ref<MachineHeal>& machine) {
    MachineHeals[machine->OwnerName] = machine;
}

void GameplayController::UnregisterMachineHeal(const Ref<MachineHeal>& machine) {
    const auto known = MachineHeals.find(machine->OwnerName);
    if (known != MachineHeals.end() && known->second == machine) known->second = nullptr;
}

void GameplayController::RegisterSnare(const Ref<Snare>& snare) { Snares[snare->OwnerName] = snare; }

void GameplayController::UnregisterSnare(const Ref<Snare>& snare) {
    const auto known = Snares.find(snare->OwnerName);
    if (known != Snares.end() && known->second == snare) known->second = nullptr;
}

Task<SkillPlacement> GameplayController::ThrowMachineHealAsync(Ref<IPlayerInGameplay> player, int level,
                                                               int machineId) {
    return ThrowMachineHealAtAsync(player, level, machineId, CameraFollowPlayer::Instance->object->Forward(),
                                   player->FirePoint->Position());
}

Task<SkillPlacement> GameplayController::ThrowMachineHealAtAsync(Ref<IPlayerInGameplay> player, int level,
                                                                 int machineId, Vec3 forward, Vec3 position) {
    EndMachineOf(*player);
    co_await Until([] { return bool(GameData::MachineHealPrefabLoaded); });
    Throw<MachineHeal>(GameData::MachineHealPrefabLoaded, position, forward)
        ->Initialize(player, level, machineId);
    co_return SkillPlacement{position, forward,
                             Vec3{static_cast<float>(level), static_cast<float>(machineId), 0}};
}

Task<SkillPlacement> GameplayController::ThrowSnareAsync(Ref<IPlayerInGameplay> player, int snareId) {
    co_await Until([] { return bool(GameData::SnarePrefabLoaded); });
    const auto position = player->FirePoint->Position();
    const auto forward = CameraFollowPlayer::Instance->object->Forward();
    Throw<Snare>(GameData::SnarePrefabLoaded, position, forward)->Initialize(player, snareId);
    co_return SkillPlacement{position, forward, Vec3{static_cast<float>(snareId), 0, 0}};
}

Task<> GameplayController::PlaceMachineHealForPlayer(Ref<IPlayerInGameplay> player,
                                                     SkillPlacement placement) {
    const auto [position, forward, numbers] = placement;
    const auto throwing = ThrowMachineHealAtAsync(player, static_cast<int>(numbers.x),
                                                  static_cast<int>(numbers.y), forward, position);
    co_await throwing;
}

Task<> GameplayController::PlaceSnareForPlayer(Ref<IPlayerInGameplay> player, SkillPlacement placement) {
    EndSnareOf(*player);
    co_await Until([] { return bool(GameData::SnarePrefabLoaded); });
    const auto [position, forward, numbers] = placement;
    Throw<Snare>(GameData::SnarePrefabLoaded, position, forward)
        ->Initialize(player, static_cast<int>(numbers.x));
}
