// The match controller's tables of players and scores.

#include "engine/time/time.h"
#include "game/core/game_event_hub.h"
#include "game/data/game_data.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay_controller.h"
#include "game/player/local_player_controller.h"
#include "game/startup/game_manager.h"
#include "game/weapons/machine_heal.h"
#include "game/weapons/snare.h"

float GameplayController::Now() { return static_cast<float>(Time::Now()); }

// Gives null for an unknown name. It uses find instead of [] so that asking for a player does not
// leave an empty entry in Players, whose size RemovePlayer goes by.
Ref<IPlayerInGameplay> GameplayController::FindPlayer(const std::string& name) {
    const auto player = Players.find(name);
    return player == Players.end() ? nullptr : player->second;
}

// Enters a player in the tables that the match looks up by name. The same name again replaces the
// player in Players and sets back his death time.
void GameplayController::AddPlayer(const std::string& name, const Ref<IPlayerInGameplay>& player,
                                   int teamId) {
    Players[name] = player;
    // Naming the key is enough: [] creates the entry with its default value.
    LastCombatTime[name];
    Flying.AddOwner(name);
    // Lies far enough back that PassOn does not take a new player for one who has just died: at
    // second 5, 5 - (-100) gives 105 seconds since the last death.
    constexpr float longAgo = -100;
    lastDeathTime[name] = longAgo;
    if (teamId == LocalTeamId && player->PlayerKind() != IPlayerInGameplay::KindLocalPlayer)
        AllyPlayers.push_back(player);
}

// Brings AllyPlayers in line with the player's present TeamId, which may differ from the team he
// was added with. The search beforehand keeps him from being listed twice.
void GameplayController::KeepTeam(const Ref<IPlayerInGameplay>& player) {
    const auto ally = std::ranges::find(AllyPlayers, player);
    const bool isAlly = player->TeamId == LocalTeamId;
    if (isAlly && ally == AllyPlayers.end()) AllyPlayers.push_back(player);
    if (!isAlly && ally != AllyPlayers.end()) AllyPlayers.erase(ally);
}

// For the local player this ends the whole match on this device, and the tables are left as they
// are. For others it clears what they have placed first, then the player himself, then his score.
void GameplayController::RemovePlayer(const std::string& name, bool notify) {
    if (LocalPlayer && LocalPlayer->Nickname == name) {
        Disconnect();
        GameManager::Instance->ReturnToMainMenu();
        return;
    }
    // [] puts in a null entry when there was no machine; the erase that follows takes that away,
    // too.
    if (const auto machine = MachineHeals[name]) machine->ResetModel();
    MachineHeals.erase(name);
    MachineHealPositions.erase(name);
    if (const auto snare = Snares[name]) PoolManager::ReturnPooledComponent(snare);
    Snares.erase(name);
    SnarePositions.erase(name);
    // The local reference keeps the player within reach while the killer, the allies and the
    // tables let go of him.
    if (const auto player = FindPlayer(name)) {
        if (LocalPlayerKiller == player) LocalPlayerKiller = nullptr;
        std::erase(AllyPlayers, player);
        player->RootTransform()->Destroy();
        Players.erase(name);
        LastCombatTime.erase(name);
    }
    // Remove stands on the left so that the row goes even when nobody is to be notified.
    if (Book.Remove(name) && notify) TellScores(true);
    if (Players.size() < 2) lastRelayTime = -1;
}

// ---- The scores

Shared<Data11> GameplayController::FindScore(const std::string& name) {
    const auto score = PlayerScores.find(name);
    return score == PlayerScores.end() ? nullptr : score->second;
}

/// False when there is a row already.
bool GameplayController::AddScore(const Data2& player) {
    // Rows are filed under N, and an existing one stays untouched, so callers may offer the same
    // player repeatedly.
    if (PlayerScores.contains(player.N)) return false;
    const auto score = PlayerScores[player.N] = Share<Data11>();
    score->N = player.N;
    score->CID = player.CID;
    score->UpdateData(player);
    score->HighestLastRank = player.HighestLastRank;
    score->VarnokStarPoint = player.VarnokStarPoint;
    score->IsScoreLocalPlayer = player.N == NetworkManager::PlayerData->N;
    return true;
}

/// From the players of the room; whether anything has changed.
bool GameplayController::RefreshScores() {
    bool isChanged = false;
    // The at() below relies on each key of PlayersInRoom being the N of its player, since AddScore
    // files the rows under N. For a row that exists already only a change of team counts.
    for (const auto& [name, player] : NetworkManager::Instance->PlayersInRoom) {
        if (AddScore(*player)) {
            isChanged = true;
        } else if (auto& team = PlayerScores.at(name)->TI; team != player->TI) {
            team = player->TI;
            isChanged = true;
        }
    }
    return isChanged;
}

// The flag reaches the listeners as the event's data. In ScoreboardInGamePopup, true gets past the
// limit of one refresh a second.
void GameplayController::TellScores(bool hasNewRows) {
    GameEventHub::Trigger(GameEvent::Player_Score_Changed, hasNewRows);
}

// ---- Those whom other devices move

Task<> GameplayController::OnOtherPlayerMove(int, int result) {
    auto& session = *NetworkManager::Instance;
    // Taken out of the session before any check, so that the same samples are not handled twice,
    // even when the result is an error.
    const auto samples = std::exchange(session.OtherPlayerMoveRespondData, nullptr);
    if (result != 0 || State == GameplayState::GameOver || !samples) co_return;
    lastRelayTime = MatchClock;
    if (!Players.contains(samples->N)) {
        const auto entry = session.PlayersInRoom.find(samples->N);
        const auto data = entry == session.PlayersInRoom.end() ? nullptr : entry->second;
        // Without a team of 1 or above the player cannot be added yet. His data is requested and
        // these samples are dropped; later ones try again.
        if (!data || data->TI < 1) {
            session.RequestPlayerInfo(samples->N, {});
            co_return;
        }
        const int team = data->TI;
        co_await Until([] { return bool(GameData::RemotePlayerPrefabLoaded); });
        if (!Players.contains(samples->N)) {  // another message may have brought him meanwhile
            const auto player = Clone(GameData::RemotePlayerPrefabLoaded)->Get<IPlayerInGameplay>();
            AddPlayer(samples->N, player, team);
            if (AddScore(*data)) TellScores(true);
            // A player made just now gets his first samples directly; those that follow go through
            // PassOn.
            player->ReceiveMoveData(samples);
            co_return;
        }
    }
    if (const auto player = FindPlayer(samples->N)) PassOn(player, samples);
}

// Samples for a player still in his first spawn are dropped, and his team is not looked at either.
void GameplayController::PassOn(const Ref<IPlayerInGameplay>& player, const Shared<Respond36>& samples) {
    if (player->LifeState == PlayerLifeState::Spawn_First_Time) return;
    const bool isAlive = player->LifeState == PlayerLifeState::Alive;
    // Who has died lies there for a while; what he sent before does not wake him.
    constexpr float rest = 2;
    // With a CRT of 5 the pause is 7 seconds: for a death at second 100, samples at 106 are
    // dropped and those at 107 are passed on, with the flag telling that he was not alive here.
    if (isAlive || Now() - lastDeathTime[samples->N] >= RemoteConfigManager::Config->CRT + rest)
        player->EnqueueMoveSamples(samples, !isAlive);
    KeepTeam(player);
}
