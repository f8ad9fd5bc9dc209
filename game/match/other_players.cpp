/*
 * Keeps the players, the scores and the list of allies of the current match in step with the
 * session's room, as messages arrive. Scores come first and need no body: a bot gets his body in
 * AddBots, a remote player when his first move message arrives in TakeMoves. Later move messages
 * go through PassOn, which also keeps the list of allies right. RemovePlayer undoes all this by
 * name, both for one who leaves and for CatchUp, which compares the whole score book with the room
 * after a lost connection.
 */
#include "game/match/other_players.h"

#include "engine/data/lookup.h"
#include "engine/navigation/navigation_agent.h"
#include "engine/time/time.h"
#include "game/core/app_state.h"
#include "game/data/game_data.h"
#include "game/data/match_result_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/room_records.h"
#include "game/hud/hp_bar_controller.h"
#include "game/match/gameplay_controller.h"
#include "game/match/map_info.h"
#include "game/match/skill_objects.h"
#include "game/match/tell.h"
#include "game/player/local_player_controller.h"
#include "game/remote/remote_player_controller.h"

COMPONENT(OtherPlayers)

constexpr int deadly = -1;  // health after a fall

void OtherPlayers::OnCreated() {
    using Others = OtherPlayers;
    // GameplayController::Instance is used without a test, so it has to exist before this
    // component is created.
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
        // A bot without a place is passed over for good: the loop runs once and does not come back
        // to him.
        if (!data->IsBot || spawn == session.SpawnPositions.end() || !spawn->second) continue;
        const auto body = Clone(GameData::BotPrefabLoaded);
        const auto bot = body->Get<IPlayerInGameplay>();
        Gameplay::Current->AddPlayer(name, bot, data->TI);
        // AddScore stands on the left of the ||, or it would be skipped for each bot after the
        // first new row.
        hasNewRows = Gameplay::Current->AddScore(*data) || hasNewRows;
        // They step aside for those that came before them.
        if (const auto agent = body->GetBelow<NavigationAgent>()) agent->priority = 50 + ++number;
        bot->MaxHp = spawn->second->HP;
        const auto place = MapInfo::Instance->FindSpawnPoint(name, data->TI, spawn->second->Position);
        bot->SpawnAsync(name, place->Position(), ToAngles(place->Rotation()));
    }
    // The scores are told once for all bots, and not at all if their rows were there before.
    if (hasNewRows) Gameplay::TellScores(true);
}

// ---- Who takes part

void OtherPlayers::OnPlayerInfo(int, int result, const std::string& name) {
    if (result == 0) TakePlayer(name);
}

void OtherPlayers::OnPlayerJoined(const RoomPlayerRecord& player) {
    // Once the match is starting, a newcomer is entered by OnPlayerInfo or by his first moves
    // instead.
    if (Gameplay::Current->State == GameplayState::None) TakePlayer(player.N);
}

// Only him: the room still knows those who have left.
void OtherPlayers::TakePlayer(const std::string& name) {
    const auto player = Lookup(NetworkManager::Instance->PlayersInRoom, name);
    if (!player) return;
    const bool isNew = Gameplay::Current->AddScore(*player);
    // The exchange writes the new team and gives back the old one. With 1 in the score and 2 in
    // the room it returns 1, and the change is told. A new row may hold the right team already, so
    // isNew is asked as well.
    const int team = std::exchange(Gameplay::Current->FindScore(name)->TI, player->TI);
    if (isNew || team != player->TI) Gameplay::TellScores(true);
}

void OtherPlayers::OnTeamChanged() {
    if (Gameplay::Current->State != GameplayState::None) return;
    bool isChanged = false;
    for (const auto& [name, player] : NetworkManager::Instance->PlayersInRoom) {
        const auto score = Gameplay::Current->FindScore(name);
        // The room may know players who have no score row yet; they are left to TakePlayer.
        if (score && std::exchange(score->TI, player->TI) != player->TI) isChanged = true;
    }
    if (isChanged) Gameplay::TellScores(false);
}

void OtherPlayers::OnPlayerLeft(int, int, const std::string& name) {
    // In a state past Playing nobody is taken out, so the final scores keep those who leave then.
    if (Gameplay::Current->State <= GameplayState::Playing) RemovePlayer(name, true);
}

void OtherPlayers::RemovePlayer(const std::string& name, bool notify) {
    // For the local player nothing is tidied up here, since the whole match is left.
    if (Gameplay::Current->LocalPlayer && Gameplay::Current->LocalPlayer->Nickname == name) {
        GameplayController::Disconnect();
        AppState::Current->ReturnToMainMenu();
        return;
    }
    SkillObjects::RemoveThoseOf(name);
    Tell(&HpBarController::Forget, name);
    if (const auto player = Gameplay::Current->FindPlayer(name)) {
        // The killer and the list of allies let go of him before his object is destroyed.
        if (Gameplay::Current->LocalPlayerKiller == player) Gameplay::Current->LocalPlayerKiller = nullptr;
        std::erase(Gameplay::Current->AllyPlayers, player);
        player->RootTransform()->Destroy();
        Gameplay::Current->Players.erase(name);
        Gameplay::Current->LastCombatTime.erase(name);
    }
    // The row is removed in either case; notify decides only whether the scores are told.
    if (Gameplay::Current->Book.Remove(name) && notify) Gameplay::TellScores(true);
}

void OtherPlayers::CatchUp() {
    const auto& room = NetworkManager::Instance->PlayersInRoom;
    // The names are gathered first, because RemovePlayer changes the book that the loop is walking
    // through.
    std::vector<std::string> gone;
    for (const auto& [name, score] : Gameplay::Current->Book.scores) {
        const auto data = Lookup(room, name);
        if (!data) {
            gone.push_back(name);
            continue;
        }
        // Read before UpdateData overwrites it. If 2 deaths were known and the room says 4, the
        // local player falls dead once here and his count is then set to 4.
        const int known = score->D;
        score->UpdateData(*data);
        const auto player = Gameplay::Current->FindPlayer(name);
        // The local player and bots give null here, so only remote players catch up.
        if (const auto other = player ? player->AsRemotePlayer() : nullptr) other->CatchUp();
        if (!player || !player->IsLocal() || score->D <= known) continue;
        player->TakeFallDamage(deadly);
        player->AsLocalPlayer()->deathCount = score->D;  // it may have been more than one
    }
    // Told without notice, as one call below tells the scores for all of them.
    for (const auto& name : gone) RemovePlayer(name, false);
    Gameplay::TellScores(true);
}

// ---- Those whom other devices move

void OtherPlayers::OnOtherPlayerMove(const OtherPlayerMovedNews& samples) {
    // TakeMoves may wait longer than the message lives, so it gets shared samples of its own.
    if (Gameplay::Current->State != GameplayState::GameOver) TakeMoves(Share(samples));
}

Task<> OtherPlayers::TakeMoves(Shared<OtherPlayerMovedNews> samples) {
    auto& session = *NetworkManager::Instance;
    if (!Gameplay::Current->Players.contains(samples->N)) {
        const auto data = Lookup(session.PlayersInRoom, samples->N);
        // Without a team he cannot be placed. These samples are dropped, and a later message tries
        // again.
        if (!data || data->TI < 1) {
            session.RequestPlayerInfo(samples->N, {});
            co_return;
        }
        const int team = data->TI;
        co_await Until([] { return bool(GameData::RemotePlayerPrefabLoaded); });
        // Another message may have brought him meanwhile.
        if (!Gameplay::Current->Players.contains(samples->N)) {
            const auto player = Clone(GameData::RemotePlayerPrefabLoaded)->Get<IPlayerInGameplay>();
            Gameplay::Current->AddPlayer(samples->N, player, team);
            if (Gameplay::Current->AddScore(*data)) Gameplay::TellScores(true);
            player->ReceiveMoveData(samples);
            co_return;
        }
    }
    // Looked up afresh, because he may have been added or removed during the wait.
    if (const auto player = Gameplay::Current->FindPlayer(samples->N)) PassOn(player, samples);
}

void OtherPlayers::PassOn(const Ref<IPlayerInGameplay>& player, const Shared<OtherPlayerMovedNews>& samples) {
    if (player->LifeState == PlayerLifeState::Spawn_First_Time) return;
    const bool isAlive = player->LifeState == PlayerLifeState::Alive;
    // Who has died lies there for a while; what he sent before does not wake him.
    constexpr float rest = 2;
    // With CRT at 5, one who died at second 100 has his samples refused until 107. From then on
    // they are queued with the flag set, which tells that he was still dead here.
    if (isAlive ||
        Time::Now() - Gameplay::Current->LastDeathTime[samples->N] >= RemoteConfigManager::Config->CRT + rest)
        player->EnqueueMoveSamples(samples, !isAlive);

    // Compared at each message, so a change of team moves him in or out of the list. The push may
    // invalidate the iterator, but the erase below is reached only for one who is no ally.
    const auto ally = std::ranges::find(Gameplay::Current->AllyPlayers, player);
    const bool isAlly = player->TeamId == Gameplay::Current->LocalTeamId;
    if (isAlly && ally == Gameplay::Current->AllyPlayers.end())
        Gameplay::Current->AllyPlayers.push_back(player);
    if (!isAlly && ally != Gameplay::Current->AllyPlayers.end()) Gameplay::Current->AllyPlayers.erase(ally);
}
