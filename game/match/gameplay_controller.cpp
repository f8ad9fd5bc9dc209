#include "game/match/gameplay_controller.h"

#include "engine/application.h"
#include "engine/data/lookup.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/preparation.h"
#include "engine/time/time.h"
#include "game/chat/vivox_manager.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/data/match_result_records.h"
#include "game/data/room_records.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/player_entry.h"
#include "game/match/reconnect_popup.h"
#include "game/match/team_material.h"
#include "game/match/tell.h"
#include "game/player/local_player_controller.h"
#include "game/weapons/machine_heal.h"
#include "game/weapons/snare.h"

COMPONENT(GameplayController)

void GameplayController::OnCreated() {
    Application::frameRate = 60;
    Instance = this;
    State = GameplayState::None;
    RespawnTime = 0;
    ForgetAll();
    TeamScore1 = TeamScore2 = 0;
    const auto& player = *NetworkManager::PlayerData;
    LocalTeamId = player.TI;
    auto& session = *NetworkManager::Instance;
    for (const auto& [name, other] : session.PlayersInRoom) AddScore(*other);
    if (LocalTeamId == 0)
        FirebaseManager::LogErrorWithKey("Wrong team id", "Wrong team id (2)", player.N + ": TeamId: 0", "",
                                         1);
    AddNetworkHandlers({{NetworkKey::LeaveRoom, {this, &GameplayController::OnLeftMatch}},
                        {NetworkKey::MatchResult, {this, &GameplayController::OnMatchResult}},
                        {NetworkKey::MatchCancelled, {this, &GameplayController::OnMatchCancelled}}});
    session.StartNetworkLog();
}

// What shows first amid the fight.
void GameplayController::OnStarted() {
    const auto latent = Share(*Material::Load("materials/latent.material"));
    const auto palette = TeamMaterial(LocalTeamId)->GetTexture("_MainTex");
    latent->Set("_AlbedoTexture", palette);  // drivers build it anew for another kind of picture
    for (const auto& material : {Material::Load("materials/protection.material"), latent}) {
        for (const auto shape : {Material::Shape::Still, Material::Shape::Skinned})
            Preparation::Add([material, shape] { DrawList::Prepare(*material, shape); });
    }
}

void GameplayController::OnDisabled() {
    if (State != GameplayState::None) UnregisterNetworkHandlers();
}

void GameplayController::OnDestroyed() {
    if (Instance != this) return;
    Instance = nullptr;
    ForgetAll();
    const auto channel = std::exchange(VoiceChannelName, "");
    if (VivoxManager::Instance) VivoxManager::Instance->LeaveChannelAsync(channel);
    if (NetworkManager::Instance) NetworkManager::Instance->StopNetworkLog();
}

void GameplayController::ForgetAll() {
    Players.clear();
    AllyPlayers.clear();
    Book = ScoreBook();
    LastCombatTime.clear();
    LastDeathTime.clear();
    Flying = Projectiles();
    MachineHeals.clear();
    MachineHealPositions.clear();
    Snares.clear();
    SnarePositions.clear();
    LocalPlayer = nullptr;
    LocalPlayerKiller = nullptr;
}

bool GameplayController::IsPlaying() {
    return State == GameplayState::Playing && !ReconnectPopup::IsReconnecting;
}

// ---- Those who play, and their scores

bool GameplayController::IsFighting(const IPlayerInGameplay& player) {
    constexpr double seconds = 3;
    const float last = Lookup(LastCombatTime, player.Nickname);
    return last > 0 && Time::Now() - last <= seconds;
}

Ref<IPlayerInGameplay> GameplayController::FindPlayer(const std::string& name) {
    return Lookup(Players, name);
}

void GameplayController::AddPlayer(const std::string& name, const Ref<IPlayerInGameplay>& player,
                                   int teamId) {
    Players[name] = player;
    LastCombatTime[name];
    Flying.AddOwner(name);
    constexpr double longAgo = -100;
    LastDeathTime[name] = longAgo;
    if (teamId == LocalTeamId && !player->IsLocal()) AllyPlayers.push_back(player);
}

Shared<ScoreRecord> GameplayController::FindScore(const std::string& name) {
    return Lookup(PlayerScores, name);
}

bool GameplayController::AddScore(const CharacterRecord& player) {
    if (PlayerScores.contains(player.N)) return false;
    const auto score = PlayerScores[player.N] = Share<ScoreRecord>();
    score->N = player.N;
    score->CID = player.CID;
    score->UpdateData(player);
    score->HighestLastRank = player.HighestLastRank;
    score->VarnokStarPoint = player.VarnokStarPoint;
    score->IsScoreLocalPlayer = player.N == NetworkManager::PlayerData->N;
    return true;
}

void GameplayController::TellScores(bool hasNewRows) {
    GameEventHub::Trigger(GameEvent::Player_Score_Changed, hasNewRows);
}

// ---- What skills have placed

void GameplayController::RegisterMachineHeal(const Ref<MachineHeal>& machine) {
    MachineHeals[machine->OwnerName] = machine;
}

void GameplayController::UnregisterMachineHeal(const Ref<MachineHeal>& machine) {
    if (Lookup(MachineHeals, machine->OwnerName) == machine) MachineHeals[machine->OwnerName] = nullptr;
}

void GameplayController::RegisterSnare(const Ref<Snare>& snare) { Snares[snare->OwnerName] = snare; }

void GameplayController::UnregisterSnare(const Ref<Snare>& snare) {
    if (Lookup(Snares, snare->OwnerName) == snare) Snares[snare->OwnerName] = nullptr;
}

// ---- The end of the match

void GameplayController::AddNetworkHandlers(NetworkManager::HandlersByKey handlers) {
    NetworkManager::Instance->AddResponseHandlers(handlers);
    networkHandlers.push_back(std::move(handlers));
}

void GameplayController::UnregisterNetworkHandlers() {
    if (!NetworkManager::Instance) return;
    for (const auto& handlers : networkHandlers) NetworkManager::Instance->RemoveResponseHandlers(handlers);
    State = GameplayState::None;
}

void GameplayController::Disconnect() {
    State = GameplayState::Disconnected;
    Tell(&GameplayUi::StopGameplayUi);
    if (LocalPlayer) LocalPlayer->StopAll();
}

void GameplayController::OnLeftMatch() { State = GameplayState::GameOver; }

void GameplayController::OnMatchResult() {
    UnregisterNetworkHandlers();
    State = GameplayState::GameOver;
    Tell(&PlayerEntry::RiseForLastPicture);
    GameEventHub::Trigger(GameEvent::Gameplay_Over);
}

void GameplayController::OnMatchCancelled() {
    if (NetworkManager::Instance->UseFakeServer || State == GameplayState::GameOver) return;
    Disconnect();
    UnregisterNetworkHandlers();
    State = GameplayState::GameOver;
    GameEventHub::Trigger(GameEvent::Gameplay_Stop);
}
