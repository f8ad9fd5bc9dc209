/*
 * Runs reconnection attempts as a chain of callbacks: drop the old connection, agree on a key,
 * connect, register the device, log in, load what is needed, then return to the room or the menu.
 * The steps mark their place in failureStage, and a reply starts the next step or ends the attempt
 * through FailStep. Update counts down beside this chain; expiry withdraws the pending handlers
 * and offers a retry or the DisconnectPopup. CloseSelf marks a finished run, so that OnDisabled
 * can tell it from one cut short.
 */
#include "game/startup/reconnect_popup.h"

#include "engine/data/text.h"
#include "engine/draw/world_picture.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/deployment.h"
#include "game/data/ranking_records.h"
#include "game/data/reasons.h"
#include "game/data/remote_config_manager.h"
#include "game/data/reward_records.h"
#include "game/data/room_records.h"
#include "game/data/sign_in_records.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/check_afk.h"
#include "game/match/gameplay_controller.h"
#include "game/match/player_entry.h"
#include "game/net/login_request_builder.h"
#include "game/net/session_host.h"
#include "game/offline/server_fake.h"
#include "game/social/friend_manager.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/disconnect_popup.h"
#include "game/startup/game_manager.h"
#include "game/texts/auto_reconnect_popup.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"
#include "rules/game_modes.h"

COMPONENT(ReconnectPopup, totalTimeTryReconnect, contentText, countdownText, countdownRing, failureSign,
          confirmButton, Click_TryAgain)

namespace {

constexpr int mostAttempts = 3;
constexpr float replySeconds = 5;
constexpr float secondsForAnotherKey = 5;  // that must be left of an attempt

NetworkManager& Session() { return *NetworkManager::Instance; }
bool IsInMatch() { return ChangeSceneManager::CurrentSceneType == SceneType::Gameplay; }
bool IsInMenu() { return ChangeSceneManager::CurrentSceneType == SceneType::Main_Menu; }
bool IsAtResult() { return ChangeSceneManager::CurrentSceneType == SceneType::Scoreboard; }

/// For each of the two requests that agree on a key.
int KeySeconds() { return 3 + static_cast<int>(std::lround(Session().Lateness())); }

/// Modes that are worth a try, whatever the server says.
bool CanRejoin(GameMode mode) {
    return mode != GameMode::PRACTICE && !IsForFriends(mode) && GoalOf(mode) != Goal::None;
}

/// False once the attempt is over. As long as the server answers, however late, each step has its time.
bool HasTimeForAStep(float& countdown) {
    if (countdown <= 0) return false;
    // With 2 seconds left and a lateness of 1.5 the countdown rises to 6.5; with 9 left it stays
    // at 9.
    countdown = std::max(countdown, replySeconds + static_cast<float>(Session().Lateness()));
    return true;
}

}  // namespace

void ReconnectPopup::Show(bool, Any data, Callback<Any> onClosed, bool dim) {
    // A second request during an attempt must not reset attemptCount, or the limit would start
    // over.
    if (IsReconnecting) return;
    const bool isKicked = Session().isKicked;  // the other device would lose the account again
    if (isKicked || DisconnectPopup::isOpen) {
        object->SetActive(false);
        return isKicked ? NetworkManager::ShowTakenOver() : void();
    }
    GamePopup::Show(false, std::move(data), std::move(onClosed), dim);
    attemptCount = 0;
    if (!object->IsActive()) return;
    GameManager::ShowLoading(false);
    StartReconnect();
}

// Ends the run on purpose. retryAction has to be cleared before Close, because OnDisabled takes
// one that is still set for a run cut short and drops the connection just built.
void ReconnectPopup::CloseSelf() {
    retryAction = {};  // it has come to its end
    Close(true);
}

void ReconnectPopup::OnDisabled() {
    ConnectionPopup::OnDisabled();
    IsReconnecting = false;
    WorldPicture::greyness = 0;
    ForgetRequests();
    const bool isCutShort = bool(std::exchange(retryAction, {}));  // its scene has gone
    if (!isCutShort || !NetworkManager::Instance) return;
    Session().Disconnect();  // nobody would sign in by it
}

/// Their late answers would count for the next attempt.
void ReconnectPopup::ForgetRequests() {
    // Ends a ReconnectRoutine that still waits for the network; the handlers below belong to
    // requests already sent.
    StopRoutines(this);
    if (!NetworkManager::Instance) return;
    using Popup = ReconnectPopup;
    Session().RemoveResponseHandlers({{NetworkKey::DeviceSession, {this, &Popup::OnDeviceRegistered}},
                                      {NetworkKey::Login, {this, &Popup::OnCredentialLogin}},
                                      {NetworkKey::EnterRoom, {this, &Popup::OnRejoinReply}},
                                      {NetworkKey::Room, {this, &Popup::OnRoomStatePush}},
                                      {NetworkKey::TeamChanged, {this, &Popup::OnMatchStartPush}}});
}

// ---- Attempts

void ReconnectPopup::StartReconnect() {
    // The menu and the scoreboard share one way, since FinishReconnect tells them apart at the
    // end.
    if (IsInMenu() || IsAtResult()) {
        retryAction = {this, &ReconnectPopup::BeginReconnectInMenu};
    } else if (IsInMatch()) {
        isRoomRejoined = false;
        SaveLoadData::RecordPlayerProgress();
        retryAction = {this, &ReconnectPopup::BeginReconnectInMatch};
    } else {
        // In other scenes no session is rebuilt here: one that is connecting or open may go on,
        // else the DisconnectPopup takes over.
        const auto state = Session().GetConnectionState();
        const bool isThere = state == ConnectionState::Connecting || state == ConnectionState::Open;
        return isThere ? CloseSelf() : OpenDisconnectPopup();
    }
    // Kept before the attempt disconnects, because the session may name no match after the new
    // login; FinishReconnect then falls back on these values.
    savedMatchId = Session().MatchId;
    const auto room = Session().RoomInfoRespondData;
    savedGameMode = room ? room->GameMode : GameMode::PRACTICE;
    ++attemptCount;
    retryAction();
}

// StartReconnect counts the first attempt and this method each retry, so the third failure finds
// attemptCount at 3. The scene is not examined again: retryAction still holds the way chosen at
// the start.
void ReconnectPopup::Click_TryAgain() {
    if (!retryAction) return StartReconnect();
    ++attemptCount;
    // A copy, so that the callback being run stays whole if the attempt clears retryAction.
    const auto retry = retryAction;
    retry();
}

void ReconnectPopup::BeginReconnectInMenu() { BeginAttempt(); }

void ReconnectPopup::BeginReconnectInMatch() {
    if (CheckAfk::Instance) CheckAfk::Instance->OnReconnectStateChanged(true);
    BeginAttempt();
}

// Resets the state of one attempt and starts its chain. The countdown has to be set before
// ReconnectRoutine, because steps that find it at 0 or below do not go on.
void ReconnectPopup::BeginAttempt() {
    IsReconnecting = true;
    isExpiryHandled = false;
    // Both key requests must fit in: with a lateness of 4 KeySeconds gives 7, so the attempt gets
    // 14 seconds instead of the default 10.
    countdown = std::max(totalTimeTryReconnect, 2.f * KeySeconds());
    countdownText->object->SetActive(true);
    failureSign->SetActive(false);
    ShowCountdown();
    contentText->text = LocalizeSystem::GetText(StringKey::Reconnecting);
    confirmButton->SetActive(false);
    ReconnectRoutine();
}

// Counts down each frame and handles the expiry on the frame after countdown has fallen below 0.
// FailStep only sets it to 0, so a failed step ends in the same way as one that ran out of time.
void ReconnectPopup::Update() {
    // Comes before the return below, so that the colours come back while the popup closes.
    if (IsInMatch()) FadeMatch();
    if (!IsReconnecting || IsClosing()) return;
    if (countdown < 0) {
        if (!isExpiryHandled) OnCountdownExpired();
        return;
    }
    countdown -= Time::Delta();
    if (countdown > 0) ShowCountdown();
}

/// It stands still, and has no colour meanwhile.
void ReconnectPopup::FadeMatch() const {
    constexpr float most = 0.85f, secondsToGo = 0.3f, secondsToReturn = 0.15f;
    // A frame of 0.03 seconds adds 0.085 while the popup is open and takes off 0.17 while it
    // closes.
    const float change = most * Time::Delta() / (IsClosing() ? -secondsToReturn : secondsToGo);
    WorldPicture::greyness = std::clamp(WorldPicture::greyness + change, 0.f, most);
}

void ReconnectPopup::ShowCountdown() {
    // Rounded up, so 0.2 seconds left still read as 1.
    countdownText->text = std::to_string(std::lround(std::ceil(countdown)));
    countdownRing->amount = countdown / totalTimeTryReconnect;
}

// isExpiryHandled keeps Update from coming here each frame while the player decides. The handlers
// are withdrawn before Disconnect, so that nothing it sets off can reach a step of this attempt.
void ReconnectPopup::OnCountdownExpired() {
    isExpiryHandled = true;
    ForgetRequests();
    if (attemptCount >= mostAttempts) return OpenDisconnectPopup();
    Session().Disconnect();
    // OnMatchResumed may call this with time left; a value below 0 makes HasTimeForAStep refuse
    // any late step.
    countdown = -1;
    countdownText->object->SetActive(false);
    failureSign->SetActive(true);
    contentText->text =
        Join(LocalizeSystem::GetText(StringKey::Reconnecting_failed), " (", failureStage, ")");
    confirmButton->SetActive(true);
}

// This popup closes only when the other has loaded, so the player is not left without either.
void ReconnectPopup::OpenDisconnectPopup() {
    UiManager::Instance->ShowPopup<DisconnectPopup>({.loadPopupDone = {this, &ReconnectPopup::CloseSelf}});
}

// ---- The steps to a new session

Routine ReconnectPopup::ReconnectRoutine() {
    // Stage 0 lasts until the servers can be reached. The countdown runs on meanwhile, and its end
    // stops this wait.
    failureStage = "0";
    Session().Disconnect();
    co_await Until([] { return Deployment::IsReachable(); });
    failureStage = "1";
    GameManager::Instance->GetSecurityKey(KeySeconds(), {this, &ReconnectPopup::OnSecurityKeyDone});
}

// Goes on to the connection when result is 0. Otherwise it asks again after a pause, within the
// same attempt and without raising attemptCount.
void ReconnectPopup::OnSecurityKeyDone(int result) {
    if (failureStage != "1" || countdown <= 0) return;  // this attempt has not asked, or is over
    if (!NetworkManager::Instance)
        return FirebaseManager::LogError("ReconnectPopup GetSecurityKeyDone",
                                         "NetworkManager.Instance = null");
    if (result != 0) {
        constexpr float pause = 0.5f;  // a server that is gone refuses at once
        const auto askAgain = [this] {
            // Checked after the pause, as the attempt may have ended or moved on by then. With 5
            // seconds left it asks again; with 4.9 the countdown just runs out.
            if (failureStage == "1" && countdown >= secondsForAnotherKey && object->IsActive())
                ReconnectRoutine();
        };
        return CallAfter(pause, {this, askAgain});
    }
    if (!HasTimeForAStep(countdown)) return;
    failureStage = "2";
    Session().ConnectGameServer({this, &ReconnectPopup::OnGameServerConnected});
}

// A failed connection ends the attempt at once, whereas a failed key request is repeated.
void ReconnectPopup::OnGameServerConnected(int, int result) {
    if (failureStage != "2") return;  // the connection of an attempt before
    result == 0 ? SendDeviceRegistration() : FailStep();
}

void ReconnectPopup::SendDeviceRegistration() {
    if (!HasTimeForAStep(countdown)) return;
    failureStage = "3";
    Session().SendDataToServer(NetworkKey::DeviceSession, LoginRequestBuilder::BuildDevice(),
                               {this, &ReconnectPopup::OnDeviceRegistered}, replySeconds, 1);
}

void ReconnectPopup::OnDeviceRegistered(int, int result) { result == 0 ? SendCredentialLogin() : FailStep(); }

void ReconnectPopup::SendCredentialLogin() {
    if (!HasTimeForAStep(countdown)) return;
    failureStage = "4";
    Session().SendJsonToServer(NetworkKey::Login, LoginRequestBuilder::BuildLoginJson(),
                               {this, &ReconnectPopup::OnCredentialLogin}, RemoteConfigManager::Config->LTO,
                               1);
}

// Both 0 and SignedIn count as a login. Player data is loaded anew only if there is some already
// and no match scene is loaded; a match in progress keeps what it has.
void ReconnectPopup::OnCredentialLogin(int, int result) {
    if (result != 0 && result != Reason::SignedIn) return FailStep();
    failureStage = "5";
    // The calendar of gifts may be a new one by now.
    Session().SendDataToServer(NetworkKey::DailyLogin, nullptr, {}, replySeconds, 1);
    if (!NetworkManager::PlayerData) return FinishReconnect();     // he has no hero yet
    if (!GameplayController::Instance) return ReloadPlayerData();  // the scene may be on its way to a match
    const bool isOver = SessionHost::Instance->IsMatchOver();      // its room is gone, its result follows
    if (isOver || ServerFake::IsNeeded()) return ResumeMatch();    // or nobody else waits in the room
    // Only a flag is set here, so the way back into the match does not wait for the inventory.
    NetworkManager::PlayerData->IsNeedCheckInventoryDataFromServer = true;
    FinishReconnect();
}

// ForgetRequests does not withdraw this callback, so OnPlayerDataLoaded has to check the stage and
// the time itself.
void ReconnectPopup::ReloadPlayerData() {
    if (!HasTimeForAStep(countdown)) return;
    failureStage = "6";
    Session().LoadPlayerData({this, &ReconnectPopup::OnPlayerDataLoaded});
}

void ReconnectPopup::OnPlayerDataLoaded(int key, int result) {
    if (failureStage != "6" || countdown <= 0) return;
    if (result == 0) return FinishReconnect();
    // Adds the key of the failed request, so the popup may show a stage such as 6.12.
    failureStage = "6." + std::to_string(key);
    FailStep();
}

// Chooses where the player goes once he is signed in: he stays at the result, rejoins a room,
// leaves a match that has no room, or is back in the menu.
void ReconnectPopup::FinishReconnect() {
    failureStage = "7";
    FriendManager::SetOnline();
    if (IsAtResult()) return CloseSelf();  // the match is over, and he reads on
    // An id from the server wins. If it gives 0 and savedMatchId is 42, then 42 is tried, but only
    // in a mode that CanRejoin accepts, because goesOn needs the server's own id.
    const auto matchId = Session().MatchId > 0 ? Session().MatchId : savedMatchId;
    const auto room = Session().RoomInfoRespondData;
    const bool hasBegunInRoom = room && room->TId == Session().MatchId;
    const bool isOnTheWay = IsInMatch() || GameManager::MapIndex != -1 || hasBegunInRoom;
    const bool goesOn = isOnTheWay && Session().MatchId > 0;  // by what the server has just told
    if (goesOn || (CanRejoin(savedGameMode) && matchId > 0)) return RejoinRoom(matchId);
    // The match scene cannot go on without a room, so this ends like a refused rejoin.
    if (IsInMatch()) return EndWithError(NetworkKey::EnterRoom, static_cast<int>(Reason::NoRoom));
    CloseSelf();
    if (!IsInMenu()) return;
    if (Session().MatchId == 0) Session().ResetRoomState();  // none begins any more
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
}

// ---- Back into the room

void ReconnectPopup::RejoinRoom(std::int64_t matchId) {
    if (!HasTimeForAStep(countdown)) return;
    failureStage = "8";
    const NetworkMessageHandler onRoom{this, &ReconnectPopup::OnRoomStatePush};
    // Removed first, so that a repeated attempt does not register it twice. It must listen before
    // the request goes out, as the room may arrive ahead of the reply.
    Session().RemoveResponseHandler(NetworkKey::Room, onRoom);
    Session().AddResponseHandler(NetworkKey::Room, onRoom);
    Session().SendDataToServer(NetworkKey::EnterRoom, EnterRoomRequest{.TId = matchId},
                               {this, &ReconnectPopup::OnRejoinReply}, replySeconds, 1);
}

// InRoom leads straight into the match without waiting for a room. A missing answer fails just
// this attempt, while any other refusal is final.
void ReconnectPopup::OnRejoinReply(int key, int result) {
    if (result == 0) return;  // the room follows
    Session().RemoveResponseHandler(NetworkKey::Room, {this, &ReconnectPopup::OnRoomStatePush});
    if (NetworkManager::IsUnanswered(result)) return FailStep();
    result == Reason::InRoom ? EnterMatch() : EndWithError(key, result);
}

void ReconnectPopup::OnRoomStatePush(int key, int result) {
    // The reply to EnterRoom may still be under way; once the room is here it must not end or
    // repeat the rejoin.
    Session().RemoveResponseHandler(NetworkKey::EnterRoom, {this, &ReconnectPopup::OnRejoinReply});
    Session().RemoveResponseHandler(key, {this, &ReconnectPopup::OnRoomStatePush});
    failureStage = "9";
    if (result != 0) return EndWithError(key, result);
    isRoomRejoined = true;
    // While TI is 0 the match is not entered; OnMatchStartPush waits for the push that changes it.
    if (NetworkManager::PlayerData->TI != 0) return EnterMatch();
    Session().AddResponseHandler(NetworkKey::TeamChanged, {this, &ReconnectPopup::OnMatchStartPush});
}

void ReconnectPopup::OnMatchStartPush(int key, int result) {
    if (result == 0 && NetworkManager::PlayerData->TI == 0) return;  // the team of somebody else
    Session().RemoveResponseHandler(key, {this, &ReconnectPopup::OnMatchStartPush});
    if (result != 0) return EndWithError(key, result);
    failureStage = "10";
    EnterMatch();
}

// Final, with no further attempt: a match is stopped, or the room state of the menu is reset,
// before the player is told. In other scenes the popup just closes.
void ReconnectPopup::EndWithError(int key, int result) {
    const bool isInMatch = IsInMatch(), isInMenu = IsInMenu();
    CloseSelf();
    if (isInMatch) {
        GameplayController::Disconnect();  // the server knows nothing of what he would go on doing
        // It may have ended without the player, and brought him something.
        Session().SendDataToServer(NetworkKey::StarPoints, nullptr, {}, replySeconds, 1);
        NetworkManager::ShowErrorPopup(
            key, result, {.onConfirm = {ChangeSceneManager::Instance, &ChangeSceneManager::GoToMainMenu}});
    } else if (isInMenu) {
        Session().ResetRoomState();                        // or he would be led into what is over
        GameEventHub::Trigger(GameEvent::Reconnect_Done);  // a search begins anew
        NetworkManager::ShowErrorPopup(key, result);
    }
}

// The match scene resumes what it has. From the menu the match is started, unless the room is
// missing or still Waiting.
void ReconnectPopup::EnterMatch() {
    if (IsInMatch()) return ResumeMatch();
    CloseSelf();
    const auto room = Session().RoomInfoRespondData;
    if (IsInMenu() && room && Session().CurrentRoomState != RoomState::Waiting)
        GameManager::Instance->StartNewGame(room->MId, LobbyPanel::StartOfMatch(*room));
}

void ReconnectPopup::ResumeMatch() {
    // From here the countdown may run out without failing the attempt: Update takes the expiry as
    // handled until OnMatchResumed clears this.
    isExpiryHandled = true;
    if (const auto room = Session().RoomInfoRespondData) GameManager::MapIndex = room->MId;
    if (!PlayerEntry::Instance) return CloseSelf();  // the match still loads
    PlayerEntry::Instance->CompleteReconnect(isRoomRejoined, {this, &ReconnectPopup::OnMatchResumed});
}

// The popup may have gone while the match caught up; the answer is then ignored. A player who is
// not back has a failed attempt, which he may repeat while some are left.
void ReconnectPopup::OnMatchResumed(bool isBack) {
    if (!IsReconnecting) return;
    isExpiryHandled = false;
    if (!IsInMatch()) return;
    if (!isBack) return OnCountdownExpired();
    CheckAfk::Instance->OnReconnectStateChanged(false);
    CloseSelf();
}
