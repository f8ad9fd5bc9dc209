// How players come into the match: at its start, and after each death.

#include "engine/data/text.h"
#include "engine/navigation/navigation_agent.h"
#include "engine/time/time.h"
#include "game/chat/vivox_manager.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/user_setting_manager.h"
#include "game/data/game_data.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/gameplay_controller.h"
#include "game/match/map_info.h"
#include "game/match/reconnect_popup.h"
#include "game/match/tell.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "game/startup/disconnect_popup.h"
#include "game/startup/game_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

namespace {

// spawnRetryCount is held against this. It goes up with each request sent and back to 0 when the
// local player spawns.
constexpr int mostRequests = 5;
constexpr float secondsUntilNextRequest = 3;

void Report(int number, const std::string& value) {
    FirebaseManager::LogErrorWithKey("GetPlayerInfo", Join("GetPlayerInfo (", std::to_string(number), ")"),
                                     value, "", 1);
}

std::string MatchAnd(const std::string& rest) {
    return Join("Mode: ", NameOf(GameManager::CurrentGameMode),
                ". Team: ", std::to_string(GameplayController::LocalTeamId), ". ", rest);
}

void OfferLobby() {
    const ConfirmPopupData notice{
        .content = LocalizeSystem::GetText(StringKey::Cannot_start_game),
        .onConfirm = {GameManager::Instance, &GameManager::LeaveRoomToLobby},
    };
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = notice});
}

}  // namespace

// Brings the local player in, the first time and after each death. The place comes from the
// server's table, or from a request if there is none; once the game is over any spawn point of the
// team will do.
Routine GameplayController::LocalPlayerSpawnRoutine() {
    localKillStreak = 0;
    if (isFirstSpawn) {
        co_await Until([] { return bool(GameData::LocalPlayerPrefabLoaded); });
        AddLocalPlayer();
        // at() throws without a row, so AddLocalPlayer has to come first.
        localScoreTotal = PlayerScores.at(NetworkManager::PlayerData->N)->MP;
        ShowPoints(ScorePointType::Mp, 0);
    }
    if (State == GameplayState::GameOver) {
        TakePlace(MapInfo::Instance->GetRandomSpawnPoint(LocalTeamId));
    } else {
        const auto& name = NetworkManager::PlayerData->N;
        // Taking the place out makes it good for a single spawn. After the next death the table is
        // empty unless a new place has come, and the server is asked.
        const auto spawn = std::exchange(NetworkManager::Instance->SpawnPositions[name], nullptr);
        if (!spawn) {
            RequestSpawnAfter(0);  // the reply brings the player in
            co_return;
        }
        TakePlace(MapInfo::Instance->FindSpawnPoint(name, LocalTeamId, spawn->Position));
        LocalPlayer->SetMaxHp(spawn->HP);
    }
    SpawnLocalPlayer();
}

void GameplayController::AddLocalPlayer() {
    // A LocalPlayer that exists already is kept, and one that is listed in Players is not added
    // again.
    if (!LocalPlayer) LocalPlayer = Clone(GameData::LocalPlayerPrefabLoaded)->Get<LocalPlayerController>();
    const auto& data = *NetworkManager::PlayerData;
    if (Players.contains(data.N)) return;
    AddPlayer(data.N, LocalPlayer, LocalTeamId);
    Flying.NextBulletId = -1;
    if (AddScore(data)) TellScores(true);
}

// Only remembers the place; SpawnLocalPlayer reads it, so this has to be called before.
void GameplayController::TakePlace(const Ref<Object>& spawnPoint) {
    respawnPosition = spawnPoint->Position();
    respawnRotation = ToAngles(spawnPoint->Rotation());
}

Task<> GameplayController::SpawnLocalPlayer() {
    spawnRetryCount = 0;
    // A countdown left running would end in LocalPlayerSpawnRoutine and place a living player once
    // more, and a waiting request would still be sent.
    spawnRequestRoutine.Stop();
    respawnRoutine.Stop();
    RespawnTime = 0;
    const auto& name = NetworkManager::PlayerData->N;
    if (isFirstSpawn) {
        const auto spawning = LocalPlayer->SpawnAsync(name, respawnPosition, respawnRotation);
        co_await spawning;
        if (State != GameplayState::Init) co_return;  // the match has ended meanwhile
        CountMatch();
        GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
        LocalPlayer->RefillAllWeapons();
        State = GameplayState::Playing;
        JoinVoiceChannel();
        SynchroniseClock();
        // Cleared only after the spawn has gone through. If the state changes during the wait, the
        // next spawn still counts as the first.
        isFirstSpawn = false;
    } else {
        LocalPlayer->Respawn(name, respawnPosition, respawnRotation);
        Tell(&GameplayUi::BindLocalPlayer);
        Tell(&CameraFollowPlayer::BindLocalPlayer);
        // Among others this closes the scoreboard that is shown during the match.
        GameEventHub::Trigger(GameEvent::Local_Player_Respawn);
    }
}

void GameplayController::CountMatch() {
    auto& played = UserSettingManager::Current->TotalGamePlayed;
    // Only values from 1 to 5 are logged and raised here: a 3 logs start_match_3 and becomes 4,
    // and after 5 it stays at 6. A 0 is left alone.
    if (played >= 1 && played <= 5) FirebaseManager::LogEvent("start_match_" + std::to_string(played++));
    FirebaseManager::LogEvent("start_game");
}

void GameplayController::JoinVoiceChannel() {
    // The team is part of the name, so each team has a channel of its own: match 812 gives 812_1
    // and 812_2. The name is set even when the player does not join.
    VoiceChannelName =
        Join(std::to_string(NetworkManager::Instance->MatchId), "_", std::to_string(LocalTeamId));
    if (VivoxManager::Instance && UserSettingManager::Current->VoiceChat == UserSettingData::VoiceChat_On)
        VivoxManager::Instance->JoinChannelAsync(VoiceChannelName, ChatCapability::AudioOnly);
}

/// Only the host moves bots. Those whose place the server has not told stay away.
Routine GameplayController::BotSpawnRoutine() {
    co_await Until([] { return bool(GameData::BotPrefabLoaded); });
    auto& session = *NetworkManager::Instance;
    int number = 0;
    bool hasNewRows = false;
    for (const auto& [name, data] : session.PlayersInRoom) {
        const auto spawn = session.SpawnPositions.find(name);
        if (!data->IsBot || spawn == session.SpawnPositions.end() || !spawn->second) continue;
        const auto body = Clone(GameData::BotPrefabLoaded);
        const auto bot = body->Get<IPlayerInGameplay>();
        AddPlayer(name, bot, data->TI);
        // AddScore stands on the left so that it runs for every bot; the other way round it would
        // be skipped after the first new row.
        hasNewRows = AddScore(*data) || hasNewRows;
        // They step aside for those that came before them.
        if (const auto agent = body->GetBelow<NavigationAgent>()) agent->priority = 50 + ++number;
        // The health is set before the spawn begins. SpawnAsync is not awaited, so the bots come
        // in side by side and the loop over PlayersInRoom is not interrupted.
        bot->MaxHp = spawn->second->HP;
        const auto place = MapInfo::Instance->FindSpawnPoint(name, data->TI, spawn->second->Position);
        bot->SpawnAsync(name, place->Position(), ToAngles(place->Rotation()));
    }
    if (hasNewRows) TellScores(true);
}

void GameplayController::OnLocalPlayerDied() {
    // Should a countdown still be running, the new one takes its place, so that only one leads to
    // a spawn.
    respawnRoutine.Stop();
    respawnRoutine = RespawnRoutine();
}

Routine GameplayController::RespawnRoutine() {
    const auto& config = *RemoteConfigManager::Config;
    const double seconds = static_cast<double>(config.CRT) + config.DCRT;
    // A point in time, not a duration: with a CRT of 5 and a DCRT of 2, a death at 100 gives 107.
    // SpawnLocalPlayer sets it back to 0.
    RespawnTime = Time::Now() + seconds;
    co_await Seconds(seconds);
    // The spawn may need to ask the server, so it waits until the connection is back. The match
    // can end during either wait, hence the check of the state afterwards.
    co_await Until([] { return !ReconnectPopup::IsReconnecting; });
    if (State == GameplayState::Playing) LocalPlayerSpawnRoutine();
}

// ---- Where the server has not told the place, it is asked

void GameplayController::RequestSpawnAfter(float delaySeconds) {
    // Replaces a request that is still waiting, so that two do not run side by side.
    spawnRequestRoutine.Stop();
    spawnRequestRoutine = SpawnRequestRoutine(delaySeconds);
}

Routine GameplayController::SpawnRequestRoutine(float delaySeconds) {
    if (delaySeconds > 0) co_await Seconds(delaySeconds);
    co_await Until([] { return !ReconnectPopup::IsReconnecting; });
    // Relies on the order of the GameplayState values: whatever comes after Playing needs no
    // spawn. Leaving here does not count as a try.
    if (State > GameplayState::Playing) co_return;
    ++spawnRetryCount;
    NetworkManager::Instance->RequestSpawnInfo({this, &GameplayController::OnSpawnInfo}, 5);
}

// Takes the reply according to how far the match has come here: it starts the match, brings a dead
// player back, or changes nothing for one who lives or is being made. A reconnect that waits for
// this reply learns the outcome on each path.
void GameplayController::OnSpawnInfo(int, int result, const std::string& text) {
    if (State > GameplayState::Playing) return AnswerReconnect(result == 0);
    const auto& name = NetworkManager::PlayerData->N;
    if (result != 0) {
        Report(6, Join(name, ": ", MatchAnd(Join("EC: ", std::to_string(result), " - EM: ", text))));
        // The reconnect is answered at once instead of being held until the further tries are
        // through.
        AnswerReconnect(false);
        return AskForSpawnAgain();
    }
    const auto spawn = NetworkManager::Instance->SpawnInfoRespondData;
    if (State == GameplayState::None) {
        BeginWith(*spawn, text);
    } else if (!LocalPlayer) {
        Report(5, Join(name, " LocalPlayer = null. GameData.LocalPlayerPrefabLoaded = ",
                       GameData::LocalPlayerPrefabLoaded ? "not null" : "null"));
    } else if (LocalPlayer->LifeState == PlayerLifeState::Spawn_First_Time) {
        // He is being made already.
    } else if (LocalPlayer->LifeState != PlayerLifeState::Alive) {
        RespawnWith(*spawn, text);
    } else if (ReconnectPopup::IsReconnecting) {
        Report(4, name + " is alive");
    }
    AnswerReconnect(true);
}

void GameplayController::BeginWith(const Respond55& spawn, const std::string& text) {
    auto& session = *NetworkManager::Instance;
    const auto& name = NetworkManager::PlayerData->N;
    // A usable reply has health above 0 and exactly three coordinates, and the room must be
    // playing.
    if (session.CurrentRoomState == RoomState::Playing && spawn.HP > 0 && spawn.SP.size() == 3) {
        const Vec3 position{spawn.SP[0], spawn.SP[1], spawn.SP[2]};
        const auto place = MapInfo::Instance->FindSpawnPoint(name, LocalTeamId, position);
        // Stored where LocalPlayerSpawnRoutine looks for it, so the first spawn finds its place
        // without another request.
        session.SpawnPositions[name] = Share(Respond35{
            .HP = spawn.HP, .Position = place->Position(), .Rotation = ToAngles(place->Rotation())});
        return StartGameplay();
    }
    Report(1, Join(name, " cannot start gameplay. ", MatchAnd("respond: " + text)));
    // The count is already raised for the request just answered: replies 1 to 4 lead to another
    // try 3 seconds later, the fifth to the offer of the lobby.
    spawnRetryCount < mostRequests ? RequestSpawnAfter(secondsUntilNextRequest) : OfferLobby();
}

void GameplayController::RespawnWith(const Respond55& spawn, const std::string& text) {
    const auto& name = LocalPlayer->Nickname;
    if (spawn.HP < 1 || spawn.SP.size() != 3) {
        Report(3, Join(name, ": cannot respawn. ", MatchAnd("respond: " + text)));
        return AskForSpawnAgain();
    }
    Report(2, name + " spawn now");
    const Vec3 position{spawn.SP[0], spawn.SP[1], spawn.SP[2]};
    // Place and health have to be set before SpawnLocalPlayer, which uses them for the respawn.
    TakePlace(MapInfo::Instance->FindSpawnPoint(name, LocalTeamId, position));
    LocalPlayer->SetMaxHp(spawn.HP);
    SpawnLocalPlayer();
}

// Shares the limit of five with BeginWith, but ends in the popup for a lost connection instead of
// the way to the lobby.
void GameplayController::AskForSpawnAgain() {
    if (spawnRetryCount < mostRequests) return RequestSpawnAfter(secondsUntilNextRequest);
    UiManager::Instance->ShowPopup<DisconnectPopup>();
}

// The callback is taken out before it is called, so it gets one answer only, and a new one that it
// sets while running is kept.
void GameplayController::AnswerReconnect(bool isBack) { std::exchange(reconnectDoneCallback, {})(isBack); }
