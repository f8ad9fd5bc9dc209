/*
 * Takes the local player into the match and brings him back after a death or a lost connection.
 * Each way in passes through EnterRoutine, which uses up the place kept in SpawnPositions and
 * hands it to SpawnLocalPlayer. If no place is kept there, the server is asked, and OnSpawnInfo
 * stores its reply and leads back to the same routine. The waits for a respawn and for a request
 * are held in two fields and stopped before they are started anew, so at most one of each is
 * running. A successful spawn stops both and clears the count of requests.
 */
#include "game/match/player_entry.h"

#include "engine/data/text.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/chat/vivox_manager.h"
#include "game/core/app_state.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/pool_manager.h"
#include "game/core/user_setting_manager.h"
#include "game/data/game_data.h"
#include "game/data/match_state_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/room_records.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/gameplay_controller.h"
#include "game/match/map_info.h"
#include "game/match/match_timer.h"
#include "game/match/other_players.h"
#include "game/match/tell.h"
#include "game/net/session_host.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "game/texts/confirm_popup.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"
#include "rules/combat.h"

COMPONENT(PlayerEntry, timer, others)

namespace {

// Compared with spawnRetryCount, which goes up before a request is sent: the reply to the fifth
// still fails with 5 < 5, and nothing more is asked.
constexpr int mostRequests = 5;
constexpr float secondsUntilNextRequest = 3;

// The number tells which branch has reported, so each caller has one of its own, from 1 to 6.
void Report(int number, const std::string& value) {
    FirebaseManager::LogErrorWithKey("GetPlayerInfo", Join("GetPlayerInfo (", std::to_string(number), ")"),
                                     value, "", 1);
}

std::string MatchAnd(const std::string& rest) {
    return Join("Mode: ", NameOf(AppState::CurrentGameMode),
                ". Team: ", std::to_string(Gameplay::Current->LocalTeamId), ". ", rest);
}

/// Where the server lets the player begin, for when he enters. False: it has not said.
bool KeepPlace(const SpawnInfoReply& spawn) {
    // Tested before anything is stored, so a refused reply leaves an earlier place untouched, and
    // the three coordinates can be indexed below.
    if (spawn.HP < 1 || spawn.SP.size() != 3) return false;
    NetworkManager::Instance->SpawnPositions[NetworkManager::PlayerData->N] =
        Share(PlayerSpawnedNews{.HP = spawn.HP, .Position = {spawn.SP[0], spawn.SP[1], spawn.SP[2]}});
    return true;
}

/// In this match, before his program ended: then he is hurt, and has fired.
bool MayHaveFought() {
    const auto& session = *NetworkManager::Instance;
    const auto& room = session.RoomInfoRespondData;
    // The room data may be null, so it is tested before its state is read.
    return !session.UseFakeServer && room && room->S == RoomState::Playing;
}

void CountMatch() {
    auto& played = UserSettingManager::Current->TotalGamePlayed;
    // The event carries the count before it goes up: at 3 it logs start_match_3 and stores 4.
    // After the fifth the count stays at 6, and at 0 it is not moved here.
    if (played >= 1 && played <= 5) FirebaseManager::LogEvent("start_match_" + std::to_string(played++));
    FirebaseManager::LogEvent("start_game");
}

void JoinVoiceChannel() {
    // Match 812 and team 2 give "812_2", so the teams of one match talk apart. The name is kept
    // even if voice chat is off.
    Gameplay::Current->VoiceChannelName = Join(std::to_string(NetworkManager::Instance->MatchId), "_",
                                               std::to_string(Gameplay::Current->LocalTeamId));
    if (VivoxManager::Instance && UserSettingManager::Current->VoiceChat == UserSettingData::VoiceChat_On)
        VivoxManager::Instance->JoinChannelAsync(Gameplay::Current->VoiceChannelName,
                                                 ChatCapability::AudioOnly);
}

// The way out when the match could not be begun after the last request; the player leaves the room
// by confirming.
void OfferLobby() {
    const ConfirmPopupData notice{
        .content = LocalizeSystem::GetText(StringKey::Cannot_start_game),
        .onConfirm = {AppState::Current, &AppState::LeaveRoomToLobby},
    };
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = notice});
}

}  // namespace

void PlayerEntry::OnCreated() {
    Instance = this;
    GameplayController::Instance->AddNetworkHandlers(
        {{NetworkKey::MatchTime, {this, &PlayerEntry::OnMatchTime}},
         {NetworkKey::PlayerSpawned, {this, &PlayerEntry::OnPlaceTold}}});
    GameEventHub::Register(GameEvent::Local_Player_Die, {this, &PlayerEntry::OnLocalPlayerDied});
}

void PlayerEntry::OnMatchTime() {
    // The same message sets the clock in a running match and starts one that has not begun. If a
    // spawn was requested, the start is left to its reply, in BeginWith.
    if (Gameplay::Current->State == GameplayState::Playing) return MatchTimer::Synchronise();
    if (Gameplay::Current->State == GameplayState::None && !NetworkManager::Instance->IsSpawnRequested())
        StartGameplay();
}

void PlayerEntry::StartGameplay() {
    // Both the match time and a spawn reply lead here. The state becomes Init at once, so
    // whichever comes second returns.
    if (Gameplay::Current->State != GameplayState::None ||
        NetworkManager::Instance->CurrentRoomState == RoomState::Result)
        return;
    Gameplay::Current->State = GameplayState::Init;
    spawnRequestRoutine.Stop();
    PoolManager::Reset();
    isFirstSpawn = true;
    EnterRoutine();
    if (NetworkManager::PlayerData->IsHost) others->AddBots();
}

void PlayerEntry::RiseForLastPicture() {
    // One who has never spawned is left out: there is no dead body to raise. The state is GameOver
    // by then, so EnterRoutine picks a random place without the server.
    if (Gameplay::Current->LocalPlayer && !isFirstSpawn &&
        Gameplay::Current->LocalPlayer->LifeState != PlayerLifeState::Alive)
        EnterRoutine();
}

Routine PlayerEntry::EnterRoutine() {
    if (isFirstSpawn) {
        co_await Until([] { return bool(GameData::LocalPlayerPrefabLoaded); });
        AddLocalPlayer();
    }
    // Read after the wait for the prefab, during which the match may have ended.
    if (Gameplay::Current->State == GameplayState::GameOver) {
        TakePlace(MapInfo::Instance->GetRandomSpawnPoint(Gameplay::Current->LocalTeamId));
    } else {
        const auto& name = NetworkManager::PlayerData->N;
        // A place is good for one entry, so it is taken out; otherwise the next death would bring
        // him back to the old spot. A missing name gives null here too and leads to a request.
        const auto spawn = std::exchange(NetworkManager::Instance->SpawnPositions[name], nullptr);
        if (!spawn) {
            RequestSpawnAfter(0);  // the reply brings the player in
            co_return;
        }
        TakePlace(MapInfo::Instance->FindSpawnPoint(name, Gameplay::Current->LocalTeamId, spawn->Position));
        const auto& player = Gameplay::Current->LocalPlayer;
        // With a maximum of 120, a reply of 80 changes nothing and one of 150 raises it to 150.
        player->SetMaxHp(std::max<int>(player->MaxHp, spawn->HP));  // what is left may be less
    }
    SpawnLocalPlayer();
}

void PlayerEntry::AddLocalPlayer() {
    if (!Gameplay::Current->LocalPlayer)
        Gameplay::Current->LocalPlayer =
            Clone(GameData::LocalPlayerPrefabLoaded)->Get<LocalPlayerController>();
    const auto& data = *NetworkManager::PlayerData;
    // A second call keeps the player and his score as they are.
    if (Gameplay::Current->Players.contains(data.N)) return;
    Gameplay::Current->AddPlayer(data.N, Gameplay::Current->LocalPlayer, Gameplay::Current->LocalTeamId);
    Gameplay::Current->Flying.NextBulletId = -1;
    if (Gameplay::Current->AddScore(data)) Gameplay::TellScores(true);
}

// Kept in fields, so that a random place and one told by the server reach SpawnLocalPlayer in the
// same way.
void PlayerEntry::TakePlace(const Ref<Object>& spawnPoint) {
    respawnPosition = spawnPoint->Position();
    respawnRotation = ToAngles(spawnPoint->Rotation());
}

Task<> PlayerEntry::SpawnLocalPlayer() {
    spawnRetryCount = 0;
    // A request or a respawn still waiting would bring him in a second time.
    spawnRequestRoutine.Stop();
    respawnRoutine.Stop();
    // With 0 here, OnPlaceTold does nothing until the next death sets a new time.
    Gameplay::Current->RespawnTime = 0;
    const auto& name = NetworkManager::PlayerData->N;
    if (isFirstSpawn) {
        const auto spawning =
            Gameplay::Current->LocalPlayer->SpawnAsync(name, respawnPosition, respawnRotation);
        co_await spawning;
        if (Gameplay::Current->State != GameplayState::Init) co_return;  // the match has ended meanwhile
        CountMatch();
        GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
        Gameplay::Current->LocalPlayer->RefillAllWeapons();
        // From here on a match time message only sets the clock, and RespawnRoutine may bring him
        // back.
        Gameplay::Current->State = GameplayState::Playing;
        JoinVoiceChannel();
        MatchTimer::Synchronise();
        // Stays true if the match ended during the spawn, so RiseForLastPicture leaves him alone
        // then.
        isFirstSpawn = false;
        AskForState();
        if (MayHaveFought()) Tell(&GameplayUi::RequestSpawnInfo);
    } else {
        Gameplay::Current->LocalPlayer->Respawn(name, respawnPosition, respawnRotation);
        Tell(&GameplayUi::BindLocalPlayer);
        Tell(&CameraFollowPlayer::BindLocalPlayer);
        GameEventHub::Trigger(GameEvent::Local_Player_Respawn);
    }
}

void PlayerEntry::OnLocalPlayerDied() {
    const auto& config = *RemoteConfigManager::Config;
    // With a CRT of 5 and a DCRT of 0.5 he returns after 5.5 seconds, unless OnPlaceTold makes it
    // shorter.
    ReturnAfter(static_cast<double>(config.CRT) + config.DCRT);
}

/// That is a second before he returns. He may have heard of his death much later than the server.
void PlayerEntry::OnPlaceTold(int, int, const std::string& name) {
    // This can only shorten the wait. At second 15 a return due at 20 is moved to 16, while one
    // due at 15.5 stays.
    if (name == NetworkManager::PlayerData->N && Gameplay::Current->RespawnTime > Time::Now() + 1)
        ReturnAfter(1);
}

void PlayerEntry::ReturnAfter(double seconds) {
    respawnRoutine.Stop();
    respawnRoutine = RespawnRoutine(seconds);
}

Routine PlayerEntry::RespawnRoutine(double seconds) {
    Gameplay::Current->RespawnTime = Time::Now() + seconds;
    co_await Seconds(seconds);
    // EnterRoutine may have to ask the server, so it waits until the connection is back.
    co_await Until([] { return !SessionHost::Instance->IsReconnecting(); });
    if (Gameplay::Current->State == GameplayState::Playing) EnterRoutine();
}

// ---- Where the server has not told the place, it is asked

void PlayerEntry::RequestSpawnAfter(float delaySeconds) {
    spawnRequestRoutine.Stop();
    spawnRequestRoutine = SpawnRequestRoutine(delaySeconds);
}

Routine PlayerEntry::SpawnRequestRoutine(float delaySeconds) {
    if (delaySeconds > 0) co_await Seconds(delaySeconds);
    co_await Until([] { return !SessionHost::Instance->IsReconnecting(); });
    // Asked after both waits, since the match may have ended during either of them.
    if (Gameplay::Current->State > GameplayState::Playing) co_return;
    ++spawnRetryCount;
    NetworkManager::Instance->RequestSpawnInfo({this, &PlayerEntry::OnSpawnInfo}, 5);
}

void PlayerEntry::OnSpawnInfo(int, int result, const std::string& text) {
    // Any answer of the server, even a refusal, means that the connection is back; only silence
    // counts as a failure.
    if (Gameplay::Current->State > GameplayState::Playing)  // no place is left there, and the result follows
        return AnswerReconnect(!NetworkManager::IsUnanswered(result));
    const auto& name = NetworkManager::PlayerData->N;
    if (result != 0) {
        Report(6, Join(name, ": ", MatchAnd(Join("EC: ", std::to_string(result), " - EM: ", text))));
        // The one waiting for the reconnect hears of the failure now, though the requests go on. A
        // later reply no longer reaches him.
        AnswerReconnect(false);
        return AskForSpawnAgain();
    }
    const auto spawn = FromJson<SpawnInfoReply>(text);
    // What the reply is used for depends on how far the player has come: it starts the match,
    // raises him if he is dead, or is only reported if he cannot take a place.
    if (Gameplay::Current->State == GameplayState::None) {
        BeginWith(spawn, text);
    } else if (!Gameplay::Current->LocalPlayer) {
        Report(5, Join(name, " LocalPlayer = null. GameData.LocalPlayerPrefabLoaded = ",
                       GameData::LocalPlayerPrefabLoaded ? "not null" : "null"));
    } else if (Gameplay::Current->LocalPlayer->LifeState == PlayerLifeState::Spawn_First_Time) {
        // He is being made already.
    } else if (Gameplay::Current->LocalPlayer->LifeState != PlayerLifeState::Alive) {
        RespawnWith(spawn, text);
    } else if (SessionHost::Instance->IsReconnecting()) {
        Report(4, name + " is alive");
    }
    AnswerReconnect(true);
}

void PlayerEntry::BeginWith(const SpawnInfoReply& spawn, const std::string& text) {
    // The room is tested first, so no place is stored while it is not playing. StartGameplay then
    // finds the place that KeepPlace has put down.
    if (NetworkManager::Instance->CurrentRoomState == RoomState::Playing && KeepPlace(spawn))
        return StartGameplay();
    Report(1, Join(NetworkManager::PlayerData->N, " cannot start gameplay. ", MatchAnd("respond: " + text)));
    spawnRetryCount < mostRequests ? RequestSpawnAfter(secondsUntilNextRequest) : OfferLobby();
}

void PlayerEntry::RespawnWith(const SpawnInfoReply& spawn, const std::string& text) {
    const auto& name = NetworkManager::PlayerData->N;
    // The place has to be stored before EnterRoutine runs, or that would ask the server again.
    if (KeepPlace(spawn)) {
        Report(2, name + " spawn now");
        EnterRoutine();
    } else {
        Report(3, Join(name, ": cannot respawn. ", MatchAnd("respond: " + text)));
        AskForSpawnAgain();
    }
}

void PlayerEntry::AskForSpawnAgain() {
    if (spawnRetryCount < mostRequests) return RequestSpawnAfter(secondsUntilNextRequest);
    // Here the requests are used up with the match already begun, so the loss is shown instead of
    // the offer of the lobby.
    SessionHost::Instance->ShowLoss();
}

// ---- After a lost connection

void PlayerEntry::CompleteReconnect(bool refreshPlayers, Callback<bool> done) {
    const auto& session = *NetworkManager::Instance;
    // Stored before anything below can answer, because AnswerReconnect takes it from this field.
    reconnectDoneCallback = std::move(done);
    spawnRetryCount = 0;
    // CatchUp may deal the local player a death he missed. It therefore comes before the question
    // where he stands, whose reply raises a dead player.
    if (refreshPlayers && !session.UseFakeServer) others->CatchUp();
    timer->GoOn();
    // Before and after a match nobody is asked where the player stands.
    if (Gameplay::Current->State != GameplayState::Playing || session.UseFakeServer)
        return AnswerReconnect(true);
    // Sent directly and not counted, so up to five more requests can follow if it fails.
    NetworkManager::Instance->RequestSpawnInfo({this, &PlayerEntry::OnSpawnInfo}, 5);
    Tell(&GameplayUi::RequestSpawnInfo);
    AskForState();
}

void PlayerEntry::AskForState() {
    const auto session = NetworkManager::Instance;
    if (session->UseFakeServer) return;
    // The session is captured by value, because the second call comes after this method has
    // returned.
    const auto ask = [session] { session->SendDataToServer(NetworkKey::MatchState, nullptr, {}, 5, 1); };
    ask();
    // Who has helped with a kill soon after it is known to the server alone.
    CallAfter(assistSeconds + 1, {Instance, ask});
}

// The callback is taken out of the field before it runs, so a new one that it may set is not lost.
void PlayerEntry::AnswerReconnect(bool isBack) { std::exchange(reconnectDoneCallback, {})(isBack); }
