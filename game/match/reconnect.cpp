// How a match goes on after the connection was lost.

#include "game/hud/gameplay_ui.h"
#include "game/match/gameplay_controller.h"
#include "game/match/tell.h"
#include "game/player/local_player_controller.h"

void GameplayController::CompleteReconnect(bool refreshPlayers, Callback<bool> done) {
    auto& session = *NetworkManager::Instance;
    reconnectDoneCallback = std::move(done);
    serverTimeCheckPending = false;
    spawnRetryCount = 0;
    if (!session.UseFakeServer) {
        if (refreshPlayers) CatchUp();
        lastRelayTime = Players.size() < 2 ? -1 : MatchClock;
    }
    if (State == GameplayState::Playing) SynchroniseClock();
    // Before and after a match nobody is asked where the player stands.
    if (State != GameplayState::Playing || session.UseFakeServer) return AnswerReconnect(true);
    session.RequestSpawnInfo({this, &GameplayController::OnSpawnInfo}, 5);
    Tell(&GameplayUi::RequestSpawnInfo);
}

/// Some may have left meanwhile, and the local player may have died.
void GameplayController::CatchUp() {
    const auto& room = NetworkManager::Instance->PlayersInRoom;
    std::vector<std::string> gone;
    for (const auto& [name, score] : PlayerScores) {
        const auto player = room.find(name);
        player == room.end() ? gone.push_back(name) : score->UpdateData(*player->second);
        constexpr int deadly = -1;
        if (score->IsScoreLocalPlayer && LocalPlayer && LocalPlayer->deathCount < score->D) {
            LocalPlayer->TakeFallDamage(deadly);
            LocalPlayer->deathCount = score->D;  // it may have been more than one
        }
    }
    for (const auto& name : gone) RemovePlayer(name, false);
    TellScores(true);
    Tell(&GameplayUi::TakeScoresOfRoom);
}
