#include "game/match/other_players.h"

#include "engine/data/lookup.h"
#include "engine/navigation/navigation_agent.h"
#include "engine/time/time.h"
#include "game/data/game_data.h"
#include "game/data/match_result_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/room_records.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/gameplay_controller.h"
#include "game/match/map_info.h"
#include "game/match/skill_objects.h"
#include "game/match/tell.h"
#include "game/player/local_player_controller.h"
#include "game/startup/game_manager.h"

COMPONENT(OtherPlayers)

void OtherPlayers::OnCreated() {
    using Others = OtherPlayers;
    GameplayController::Instance->AddNetworkHandlers(
        {{NetworkKey::PlayerInfo, {this, &Others::OnPlayerInfo}},
         {NetworkKey::PlayerJoined, {this, &Others::OnPlayerJoined}},
         {NetworkKey::TeamChanged, {this, &Others::OnTeamChanged}},
         {NetworkKey::OtherPlayerMoved, {this, &Others::OnOtherPlayerMove}},
         {NetworkKey::PlayerLeft, {this, &Others::OnPlayerLeft}}});
}

Routine OtherPlayers::AddBots() {
    co_await Until([] { return bool(GameData::BotPrefabLoaded); });
    auto& session = *NetworkManager::Instance;
    int number = 0;
    bool hasNewRows = false;
    for (const auto& [name, data] : session.PlayersInRoom) {
        const auto spawn = session.SpawnPositions.find(name);
        if (!data->IsBot || spawn == session.SpawnPositions.end() || !spawn->second) continue;
        const auto body = Clone(GameData::BotPrefabLoaded);
        const auto bot = body->Get<IPlayerInGameplay>();
        GameplayController::AddPlayer(name, bot, data->TI);
        hasNewRows = GameplayController::AddScore(*data) || hasNewRows;
        // They step aside for those that came before them.
        if (const auto agent = body->GetBelow<NavigationAgent>()) agent->priority = 50 + ++number;
        bot->MaxHp = spawn->second->HP;
        const auto place = MapInfo::Instance->FindSpawnPoint(name, data->TI, spawn->second->Position);
        bot->SpawnAsync(name, place->Position(), ToAngles(place->Rotation()));
    }
    if (hasNewRows) GameplayController::TellScores(true);
}

// ---- Who takes part

/// The players of the room have got their data.
void OtherPlayers::OnPlayerInfo() {
    bool isChanged = false;
    for (const auto& [name, player] : NetworkManager::Instance->PlayersInRoom) {
        if (GameplayController::AddScore(*player) ||
            std::exchange(GameplayController::PlayerScores.at(name)->TI, player->TI) != player->TI)
            isChanged = true;
    }
    if (isChanged) GameplayController::TellScores(true);
}

void OtherPlayers::OnPlayerJoined() {
    if (GameplayController::State == GameplayState::None) OnPlayerInfo();
}

void OtherPlayers::OnTeamChanged() {
    if (GameplayController::State != GameplayState::None) return;
    bool isChanged = false;
    for (const auto& [name, player] : NetworkManager::Instance->PlayersInRoom) {
        const auto score = GameplayController::FindScore(name);
        if (score && std::exchange(score->TI, player->TI) != player->TI) isChanged = true;
    }
    if (isChanged) GameplayController::TellScores(false);
}

void OtherPlayers::OnPlayerLeft(int, int, const std::string& name) {
    if (GameplayController::State == GameplayState::Playing) return RemovePlayer(name, true);
    if (GameplayController::State != GameplayState::None) return;
    GameplayController::PlayerScores.erase(name);
    GameplayController::TellScores(true);
}

void OtherPlayers::RemovePlayer(const std::string& name, bool notify) {
    if (GameplayController::LocalPlayer && GameplayController::LocalPlayer->Nickname == name) {
        GameplayController::Disconnect();
        GameManager::Instance->ReturnToMainMenu();
        return;
    }
    SkillObjects::RemoveThoseOf(name);
    if (const auto player = GameplayController::FindPlayer(name)) {
        if (GameplayController::LocalPlayerKiller == player) GameplayController::LocalPlayerKiller = nullptr;
        std::erase(GameplayController::AllyPlayers, player);
        player->RootTransform()->Destroy();
        GameplayController::Players.erase(name);
        GameplayController::LastCombatTime.erase(name);
    }
    if (GameplayController::Book.Remove(name) && notify) GameplayController::TellScores(true);
}

void OtherPlayers::CatchUp() {
    const auto& room = NetworkManager::Instance->PlayersInRoom;
    const auto& self = GameplayController::LocalPlayer;
    std::vector<std::string> gone;
    for (const auto& [name, score] : GameplayController::PlayerScores) {
        const auto player = room.find(name);
        player == room.end() ? gone.push_back(name) : score->UpdateData(*player->second);
        constexpr int deadly = -1;
        if (score->IsScoreLocalPlayer && self && self->deathCount < score->D) {
            self->TakeFallDamage(deadly);
            self->deathCount = score->D;  // it may have been more than one
        }
    }
    for (const auto& name : gone) RemovePlayer(name, false);
    GameplayController::TellScores(true);
    Tell(&GameplayUi::TakeScoresOfRoom);
}

// ---- Those whom other devices move

Task<> OtherPlayers::OnOtherPlayerMove(int, int result) {
    auto& session = *NetworkManager::Instance;
    const auto samples = std::exchange(session.OtherPlayerMoveRespondData, nullptr);
    if (result != 0 || GameplayController::State == GameplayState::GameOver || !samples) co_return;
    if (!GameplayController::Players.contains(samples->N)) {
        const auto data = Lookup(session.PlayersInRoom, samples->N);
        if (!data || data->TI < 1) {
            session.RequestPlayerInfo(samples->N, {});
            co_return;
        }
        const int team = data->TI;
        co_await Until([] { return bool(GameData::RemotePlayerPrefabLoaded); });
        // Another message may have brought him meanwhile.
        if (!GameplayController::Players.contains(samples->N)) {
            const auto player = Clone(GameData::RemotePlayerPrefabLoaded)->Get<IPlayerInGameplay>();
            GameplayController::AddPlayer(samples->N, player, team);
            if (GameplayController::AddScore(*data)) GameplayController::TellScores(true);
            player->ReceiveMoveData(samples);
            co_return;
        }
    }
    if (const auto player = GameplayController::FindPlayer(samples->N)) PassOn(player, samples);
}

void OtherPlayers::PassOn(const Ref<IPlayerInGameplay>& player, const Shared<OtherPlayerMovedNews>& samples) {
    if (player->LifeState == PlayerLifeState::Spawn_First_Time) return;
    const bool isAlive = player->LifeState == PlayerLifeState::Alive;
    // Who has died lies there for a while; what he sent before does not wake him.
    constexpr float rest = 2;
    if (isAlive || Time::Now() - GameplayController::LastDeathTime[samples->N] >=
                       RemoteConfigManager::Config->CRT + rest)
        player->EnqueueMoveSamples(samples, !isAlive);

    const auto ally = std::ranges::find(GameplayController::AllyPlayers, player);
    const bool isAlly = player->TeamId == GameplayController::LocalTeamId;
    if (isAlly && ally == GameplayController::AllyPlayers.end())
        GameplayController::AllyPlayers.push_back(player);
    if (!isAlly && ally != GameplayController::AllyPlayers.end()) GameplayController::AllyPlayers.erase(ally);
}
