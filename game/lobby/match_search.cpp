/*
 * Runs the search for a match behind the lobby's play button. Toggle starts it, and from then on
 * the server's messages drive it through the handlers that SearchHandlers lists, until
 * OnTeamAssigned starts the game. A refusal leads to another try after a pause, a penance to a
 * countdown on the button. Both clocks run on matchTimer, so one must be cancelled before the
 * other begins. ResetMatchmakingUi is the common way out: it must come before a new search or a
 * started game, because it takes the handlers, timers and flags away.
 */
#include "game/lobby/match_search.h"

#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/core/countdown.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/character_records.h"
#include "game/data/game_data.h"
#include "game/data/match_records.h"
#include "game/data/reasons.h"
#include "game/data/room_records.h"
#include "game/lobby/lobby_panel.h"
#include "game/offline/tutorial_controller.h"
#include "game/rooms/room_entrance.h"
#include "game/startup/game_manager.h"
#include "game/startup/reconnect_popup.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/lobby_panel.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

COMPONENT(MatchSearch, autoMatchingText, lockFindMatch, penanceText, estimatedTime, playerInRoom,
          playerInRoomIcons, playerInRoomEnableColor, playerInRoomDisableColor)

namespace {

constexpr float replySeconds = 5;
constexpr float secondsUntilNextTry = 10;
constexpr int longestSearch = 50;  // seconds in which refusals are tried again
constexpr auto clockFormat = "mm:ss";

void Say(const std::string& text) {
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = ConfirmPopupData{.content = text}});
}

}  // namespace

// Find_New_Match comes from CheckMatchInfo when it gives up, and ends in OnFindNewMatch.
void MatchSearch::OnCreated() {
    GameEventHub::Register(GameEvent::Find_New_Match, {this, &MatchSearch::OnFindNewMatch});
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &MatchSearch::OnReconnected});
    GameEventHub::Register(GameEvent::Player_In_Room_Changed, {this, &MatchSearch::ShowPlayersInRoom});
}

void MatchSearch::Toggle() {
    if (LobbyPanel::IsAutoMatching) return Cancel();
    if (GameData::LoadGameplayDataState == GameData::LoadGameplayDataState_LoadFailed)
        return GameManager::OfferToLoadAgain({this, &MatchSearch::LoadAgain});
    // Only a search that the player starts clears the room state. Retries and reconnects enter at
    // StartAutoMatch and skip this.
    NetworkManager::Instance->ResetRoomState();
    StartAutoMatch();
}

/// The server has forgotten the search.
void MatchSearch::OnReconnected() {
    if (!LobbyPanel::IsAutoMatching) return;
    // The reset also puts the elapsed time back to -1, so the new search counts from zero. It has
    // to come first, since it switches off the mode that StartAutoMatch sets.
    ResetMatchmakingUi();
    StartAutoMatch();
}

// Keeps the flag that other screens read in step with the mode. A penance counts as not searching.
void MatchSearch::SetMatchMode(LobbyMatchMode mode) {
    matchMode = mode;
    LobbyPanel::IsAutoMatching = mode == LobbyMatchMode::Auto_Match;
}

void MatchSearch::StartAutoMatch() {
    if (RoomEntrance::Instance) RoomEntrance::Instance->Forget();
    GameManager::ShowLoading(true);
    SetMatchMode(LobbyMatchMode::Auto_Match);
    GameManager::CurrentGameMode = SaveLoadData::Data.LastGameModePlay;
    auto& network = *NetworkManager::Instance;
    // A set left from an earlier start is taken away before the same one is added.
    network.RemoveResponseHandlers(SearchHandlers());
    network.AddResponseHandlers(SearchHandlers());
    network.SendDataToServer(NetworkKey::AutoMatch,
                             AutoMatchRequest{std::string(NameOf(GameManager::CurrentGameMode))},
                             {this, &MatchSearch::OnAutoMatchReply}, replySeconds, 1);
    // The data loads while the server searches already. If that fails, OnGameplayDataLoaded calls
    // the search off.
    GameData::LoadGameplayData({this, &MatchSearch::OnGameplayDataLoaded});
}

// Adding and removing both build their set here, so a handler entered in this list is also taken
// away by ResetMatchmakingUi. The three traffic keys share one handler, as each of them shows that
// a match is running.
NetworkManager::HandlersByKey MatchSearch::SearchHandlers() {
    const NetworkMessageHandler onTraffic{this, &MatchSearch::OnMatchTrafficInLobby};
    return {{NetworkKey::MatchFound, {this, &MatchSearch::OnMatchmakingStarted}},
            {NetworkKey::Room, {this, &MatchSearch::OnRoomInfoReceived}},
            {NetworkKey::TeamChanged, {this, &MatchSearch::OnTeamAssigned}},
            {NetworkKey::OtherPlayerMoved, onTraffic},
            {NetworkKey::PlayerSpawned, onTraffic},
            {NetworkKey::BotSpawned, onTraffic}};
}

void MatchSearch::OnAutoMatchReply(int, int resultCode) {
    GameManager::ShowLoading(false);
    // The player may have cancelled while the reply was on its way. The loading screen is hidden
    // before this test, so it does not stay in that case either.
    if (resultCode == 0 || !LobbyPanel::IsAutoMatching) return;
    if (resultCode == Reason::Penance) {
        ResetMatchmakingUi();
        return RequestPenanceInfo();
    }
    // The clock must run even for a refused search, because OnCancelMatchReply measures by it how
    // long to go on trying. Later refusals find it running and leave it alone.
    ShowSearchTime();
    // Marks the stop below as one that a retry follows. If the player cancels before its reply
    // comes, ResetMatchmakingUi clears the mark and no retry is planned.
    isRefused = true;
    auto& network = *NetworkManager::Instance;
    network.RemoveResponseHandlers(SearchHandlers());
    network.LeaveRoom(LeaveRoomRequest::LeaveRoomType_LoadDataGameplayFailed, {});
    network.SendDataToServer(NetworkKey::StopMatching, nullptr, {this, &MatchSearch::OnCancelMatchReply},
                             replySeconds, 1);
}

/// A refused search is tried again for a while.
void MatchSearch::OnCancelMatchReply() {
    if (!std::exchange(isRefused, false)) return;  // the player has ended it
    // With a clock at 12 the search starts again about ten seconds later; at 50 or more it ends
    // with a message. The planned call is withdrawn by ResetMatchmakingUi.
    if (matchElapsedSeconds < longestSearch)
        return CallAfter(secondsUntilNextTry, {this, &MatchSearch::StartAutoMatch});
    ResetMatchmakingUi();
    SayNothingFound();
}

void MatchSearch::SayNothingFound() { Say(LocalizeSystem::GetText(StringKey::Cannot_find_match)); }

void MatchSearch::OnMatchmakingStarted(int key, int resultCode) {
    if (resultCode == 0) return ShowSearchTime();
    ResetMatchmakingUi();
    if (resultCode == Reason::NoMatch) {
        auto& saved = SaveLoadData::Data;
        // Falls back to the mode that last led to a match. If that is the very mode that just
        // found nothing, both become RANDOM; otherwise only the mode to play changes.
        if (saved.LastGameModeFound == saved.LastGameModePlay) saved.LastGameModeFound = GameMode::RANDOM;
        saved.LastGameModePlay = saved.LastGameModeFound;
        UiManager::Instance->GetPopup<LobbyPanel>()->RefreshGameMode();
    }
    NetworkManager::ShowErrorPopup(key, resultCode);
}

void MatchSearch::OnRoomInfoReceived(int key, int resultCode) {
    // No reset here: the search handlers must stay to receive the room and the teams that follow
    // the rejoin.
    if (resultCode == Reason::InMatch) return RejoinMatch();  // it is the room of one that goes on
    if (resultCode == 0) {
        ShowSearchTime();
        playerInRoom->SetActive(true);
        return ShowPlayersInRoom();
    }
    ResetMatchmakingUi();
    NetworkManager::ShowErrorPopup(key, resultCode);
}

// Icons show how many players are in, not who: with three players the first three icons are lit.
// Players beyond the last icon are not shown.
void MatchSearch::ShowPlayersInRoom() {
    const auto& players = NetworkManager::Instance->PlayersInRoom;
    for (std::size_t i = 0; i < playerInRoomIcons.size(); ++i)
        playerInRoomIcons[i]->color = i < players.size() ? playerInRoomEnableColor : playerInRoomDisableColor;
}

// The room is complete when everybody has a team.
void MatchSearch::OnTeamAssigned() {
    const auto& network = *NetworkManager::Instance;
    const auto room = network.RoomInfoRespondData;
    if (!room || NetworkManager::PlayerData->TI == 0) return;
    const auto searched = autoMatchingText->text;
    ResetMatchmakingUi();
    autoMatchingText->text = searched;  // else it looks as if the search had ended without a match
    // Remembered as the fallback that OnMatchmakingStarted uses when a mode finds nobody.
    SaveLoadData::Data.LastGameModeFound = SaveLoadData::Data.LastGameModePlay;
    GameManager::Instance->StartNewGame(room->MId, LobbyPanel::StartOfMatch(*room));
}

// The reset comes first, so replies that arrive later find no search. The stop request has no
// callback, hence no retry follows it.
void MatchSearch::Cancel() {
    ResetMatchmakingUi();
    auto& network = *NetworkManager::Instance;
    network.SendDataToServer(NetworkKey::StopMatching, nullptr, {}, replySeconds, 1);
    network.LeaveRoom(LeaveRoomRequest::LeaveRoomType_LoadDataGameplayFailed, {});
}

void MatchSearch::ResetMatchmakingUi() {
    SetMatchMode(LobbyMatchMode::None);
    matchElapsedSeconds = -1;
    isRefused = false;
    matchTimer.Cancel();
    // A retry may be waiting its ten seconds; left alone, it would start a search that the player
    // has ended.
    CancelCalls({this, &MatchSearch::StartAutoMatch});
    StopMatchCheck();
    NetworkManager::Instance->RemoveResponseHandlers(SearchHandlers());
    autoMatchingText->text = LocalizeSystem::GetText(StringKey::Button_auto_matching);
    estimatedTime->SetActive(false);
    playerInRoom->SetActive(false);
    ShowPenance(false);
}

void MatchSearch::ShowSearchTime() {
    // -1 means that no clock runs. Several messages call this during one search, and only the
    // first may start the timer.
    if (matchElapsedSeconds < 0) MatchmakingTimer(matchTimer);
}

// It goes on while another screen covers the lobby.
Task<> MatchSearch::MatchmakingTimer(CancelSource&) {
    const double start = Time::Now();
    // The loop has no end of its own; cancelling matchTimer stops it.
    for (;;) {
        // Taken from the start time instead of counting up, so late wake-ups do not add up. 75
        // seconds show as 01:15.
        matchElapsedSeconds = static_cast<int>(Time::Now() - start);
        autoMatchingText->text = TimeSpan::FromSeconds(matchElapsedSeconds).ToString(clockFormat);
        estimatedTime->SetActive(matchElapsedSeconds > 0);
        co_await Seconds(1);
    }
}

// ---- What a match needs

void MatchSearch::OnGameplayDataLoaded() {
    const bool isLoaded = GameData::LoadGameplayDataState == GameData::LoadGameplayDataState_LoadSuccess;
    if (isLoaded || !LobbyPanel::IsAutoMatching) return;
    // Must precede the offer: LoadAgain goes through Toggle, which would cancel instead of start
    // if the search were still on.
    Cancel();
    GameManager::OfferToLoadAgain({this, &MatchSearch::LoadAgain});
}

void MatchSearch::LoadAgain() {
    GameManager::ShowLoading(true);
    GameData::LoadGameplayData({this, [this] {
                                    GameManager::ShowLoading(false);
                                    // Toggle looks at the load state again, so a second failure
                                    // brings the offer back.
                                    Toggle();
                                }});
}

// ---- Who has left matches must wait

void MatchSearch::RequestPenanceInfo() {
    NetworkManager::Instance->SendDataToServer(NetworkKey::Penance, nullptr,
                                               {this, &MatchSearch::OnPenanceInfoReply}, replySeconds, 1);
}

void MatchSearch::OnPenanceInfoReply(int, int resultCode) {
    // Closing the popup repeats the request, so this goes round until the server answers.
    if (resultCode == NetworkManager::ServerNotRespondCode)
        return UiManager::Instance->ShowPopup<ReconnectPopup>(
            {.closeCallback = {this, &MatchSearch::RequestPenanceInfo}});
    if (resultCode != 0 || Countdown(NetworkManager::Instance->PenanceEndTime).Left() <= TimeSpan()) return;
    const bool isStopped = LobbyPanel::IsAutoMatching;
    if (isStopped) Cancel();
    // The exchange stands first so that the player counts as told in either case. The message
    // appears the first time, and again whenever a running search was stopped.
    if (!std::exchange(knowsPenance, true) || isStopped)
        Say(LocalizeSystem::GetText(StringKey::Player_penance_find_match));
    matchTimer.Cancel();
    PenanceCountdown(matchTimer);
}

Task<> MatchSearch::PenanceCountdown(CancelSource&) {
    SetMatchMode(LobbyMatchMode::Penance);
    TutorialController::Instance->HideSkipLobbyAutoMatch();
    ShowPenance(true);
    Countdown countdown(NetworkManager::Instance->PenanceEndTime);
    while (countdown.Left() > TimeSpan()) {
        const auto left = countdown.Left();
        // Ninety minutes show as 1:30:00, and below one hour the hours are dropped, as in 59:30.
        penanceText->text = left.ToString(left.TotalHours() < 1 ? clockFormat : "h:mm:ss");
        co_await countdown.NextSecond();
    }
    SetMatchMode(LobbyMatchMode::None);
    ShowPenance(false);
}

/// The time that is left takes the place of the button's name.
void MatchSearch::ShowPenance(bool isOn) {
    lockFindMatch->SetActive(isOn);
    autoMatchingText->SetEnabled(!isOn);
}
