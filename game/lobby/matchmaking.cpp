// The play button of the lobby searches a match for the chosen mode.

#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/core/countdown.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/sound_manager.h"
#include "game/data/game_data.h"
#include "game/data/reasons.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/reconnect_popup.h"
#include "game/net/network_manager.h"
#include "game/rooms/room_entrance.h"
#include "game/startup/game_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

namespace {

constexpr float replySeconds = 5;
constexpr float secondsUntilNextTry = 10;
constexpr int longestSearch = 50;  // seconds in which refusals are tried again
constexpr auto clockFormat = "mm:ss";

void Say(const std::string& text) {
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = ConfirmPopupData{.content = text}});
}

}  // namespace

// A penance is tested before the equipment, and only a check code of 0 lets the click through to
// the search.
void LobbyPanel::Click_AutoMatching() {
    SoundManager::PlaySfx(SoundId::click_button);
    if (matchMode == LobbyMatchMode::Penance)
        return Say(LocalizeSystem::GetText(StringKey::Player_penance_find_match));
    const auto check = CheckEquipmentForMatch(*characterData);
    if (check.code != 0) return ShowUnfitEquipment(check);
    ToggleAutoMatch();
}

void LobbyPanel::ToggleAutoMatch() {
    if (IsAutoMatching) return CancelAutoMatch();
    // Done here and not in StartAutoMatch, which also serves the retries of a refused search.
    NetworkManager::Instance->ResetRoomState();
    StartAutoMatch();
}

// The two values must change together: IsAutoMatching is true in the Auto_Match mode alone, so a
// penance reads as no search.
void LobbyPanel::SetMatchMode(LobbyMatchMode mode) {
    matchMode = mode;
    IsAutoMatching = mode == LobbyMatchMode::Auto_Match;
}

// Entered by the player's click and again by the delayed call from OnCancelMatchReply. The loading
// screen it shows is hidden by OnAutoMatchReply.
void LobbyPanel::StartAutoMatch() {
    if (RoomEntrance::Instance) RoomEntrance::Instance->Forget();
    GameManager::Instance->LoadGameplayData();  // again, if it has failed
    GameManager::ShowLoading(true);
    SetMatchMode(LobbyMatchMode::Auto_Match);
    // Read anew at each start, so a retry uses the mode that is saved by then.
    GameManager::CurrentGameMode = SaveLoadData::Data.LastGameModePlay;
    auto& network = *NetworkManager::Instance;
    // Clears what an earlier start may have left, before the same set is added.
    network.RemoveResponseHandlers(SearchHandlers());
    network.AddResponseHandlers(SearchHandlers());
    network.SendDataToServer(NetworkKey::AutoMatch,
                             Request25{std::string(NameOf(GameManager::CurrentGameMode))},
                             {this, &LobbyPanel::OnAutoMatchReply}, replySeconds, 1);
}

// The one list of what a search listens to. StartAutoMatch adds it, and a refusal or
// ResetMatchmakingUi removes it; a key registered elsewhere would outlive the search.
NetworkManager::HandlersByKey LobbyPanel::SearchHandlers() {
    const NetworkMessageHandler onTraffic{this, &LobbyPanel::OnMatchTrafficInLobby};
    return {{NetworkKey::MatchFound, {this, &LobbyPanel::OnMatchmakingStarted}},
            {NetworkKey::Room, {this, &LobbyPanel::OnRoomInfoReceived}},
            {NetworkKey::TeamChanged, {this, &LobbyPanel::OnTeamAssigned}},
            {NetworkKey::OtherPlayerMoved, onTraffic},
            {NetworkKey::PlayerSpawned, onTraffic},
            {NetworkKey::BotSpawned, onTraffic}};
}

void LobbyPanel::OnAutoMatchReply(int, int resultCode) {
    GameManager::ShowLoading(false);
    // A late reply to a search that was cancelled is dropped, but only after the loading screen is
    // gone.
    if (resultCode == 0 || !IsAutoMatching) return;
    if (resultCode == Reason::Penance) {
        // The reset switches the search off before the penance is asked for, so OnPenanceInfoReply
        // starts the countdown without a message.
        ResetMatchmakingUi();
        return RequestPenanceInfo();
    }
    // Starts the clock at the first refusal if it does not run yet; the limit for retries is
    // measured on it.
    ShowSearchTime();
    // Tells OnCancelMatchReply that this stop came from a refusal. ResetMatchmakingUi clears it,
    // which lets a cancel by the player win.
    isRefused = true;
    auto& network = *NetworkManager::Instance;
    // Nothing of the refused search may be acted on during the pause; StartAutoMatch registers the
    // handlers again.
    network.RemoveResponseHandlers(SearchHandlers());
    network.LeaveRoom(Request30::LeaveRoomType_LoadDataGameplayFailed, {});
    network.SendDataToServer(NetworkKey::StopMatching, nullptr, {this, &LobbyPanel::OnCancelMatchReply},
                             replySeconds, 1);
}

/// A refused search is tried again for a while.
void LobbyPanel::OnCancelMatchReply() {
    if (!std::exchange(isRefused, false)) return;  // the player has ended it
    // The clock keeps running over the retries. A refusal at 40 seconds leads to one more try, one
    // at 50 ends the search.
    if (matchElapsedSeconds < longestSearch)
        return CallAfter(secondsUntilNextTry, {this, &LobbyPanel::StartAutoMatch});
    ResetMatchmakingUi();
    Say(LocalizeSystem::GetText(StringKey::Cannot_find_match));
}

void LobbyPanel::OnMatchmakingStarted(int key, int resultCode) {
    if (resultCode == 0) return ShowSearchTime();
    ResetMatchmakingUi();
    if (resultCode == Reason::NoMatch) {
        // Returns to the mode that last led to a match, and RefreshGameMode follows after the
        // change.
        SaveLoadData::Data.LastGameModePlay = SaveLoadData::Data.LastGameModeFound;
        RefreshGameMode();
    }
    NetworkManager::ShowErrorPopup(key, resultCode);
}

void LobbyPanel::OnRoomInfoReceived(int key, int resultCode) {
    // The search stays on, since its handlers take in the room and the teams after the rejoin.
    if (resultCode == Reason::InMatch) return RejoinMatch();  // it is the room of one that goes on
    if (resultCode == 0) {
        ShowSearchTime();
        playerInRoom->SetActive(true);
        return ShowPlayersInRoom();
    }
    ResetMatchmakingUi();
    NetworkManager::ShowErrorPopup(key, resultCode);
}

void LobbyPanel::ShowPlayersInRoom() {
    const auto& players = NetworkManager::Instance->PlayersInRoom;
    // Only the number of players counts: two players light the icons 0 and 1, and the rest take
    // the disabled colour.
    for (std::size_t i = 0; i < playerInRoomIcons.size(); ++i)
        playerInRoomIcons[i]->color = i < players.size() ? playerInRoomEnableColor : playerInRoomDisableColor;
}

// The room is complete when everybody has a team.
void LobbyPanel::OnTeamAssigned() {
    const auto& network = *NetworkManager::Instance;
    const auto room = network.RoomInfoRespondData;
    if (!room || NetworkManager::PlayerData->TI == 0) return;
    // Removes the search handlers before the game starts; otherwise the movements of other players
    // in the match would reach OnMatchTrafficInLobby.
    ResetMatchmakingUi();
    SaveLoadData::Data.LastGameModeFound = SaveLoadData::Data.LastGameModePlay;
    GameManager::Instance->StartNewGame(room->MId, StartOfMatch(*room));
}

// A match in progress has its start time in the network state already. Before that, the room's TS
// is converted from Unix milliseconds, so 1000 would be one second after the start of 1970.
DateTime LobbyPanel::StartOfMatch(const Respond29& room) {
    const auto& network = *NetworkManager::Instance;
    if (network.CurrentRoomState == RoomState::Playing) return network.MatchStartTime;
    return NetworkManager::UnixMsToDateTime(static_cast<double>(room.TS));
}

void LobbyPanel::CancelAutoMatch() {
    // Switches the search off before the server is told, so that answers still under way are
    // ignored.
    ResetMatchmakingUi();
    auto& network = *NetworkManager::Instance;
    network.SendDataToServer(NetworkKey::StopMatching, nullptr, {}, replySeconds, 1);
    network.LeaveRoom(Request30::LeaveRoomType_LoadDataGameplayFailed, {});
}

// Local only: the server is not told, which is why CancelAutoMatch sends its requests itself. It
// may be called when no search runs.
void LobbyPanel::ResetMatchmakingUi() {
    SetMatchMode(LobbyMatchMode::None);
    matchElapsedSeconds = -1;
    isRefused = false;
    matchTimer.Cancel();
    // Withdraws a retry that is still waiting, as it would switch the search on again.
    CancelCalls({this, &LobbyPanel::StartAutoMatch});
    StopMatchCheck();
    NetworkManager::Instance->RemoveResponseHandlers(SearchHandlers());
    autoMatchingText->text = LocalizeSystem::GetText(StringKey::Button_auto_matching);
    playerInRoom->SetActive(false);
}

void LobbyPanel::ShowSearchTime() {
    // Called at each sign of progress, but a clock that runs already must not start over.
    if (matchElapsedSeconds < 0) MatchmakingTimer(matchTimer);
}

// It goes on while another screen covers the lobby.
Task<> LobbyPanel::MatchmakingTimer(CancelSource&) {
    const double start = Time::Now();
    for (;;) {
        // Measured from the start, so the waits of a little over a second do not make the clock
        // lag.
        matchElapsedSeconds = static_cast<int>(Time::Now() - start);
        autoMatchingText->text = TimeSpan::FromSeconds(matchElapsedSeconds).ToString(clockFormat);
        co_await Seconds(1);
    }
}

// ---- Who has left matches must wait

void LobbyPanel::RequestPenanceInfo() {
    NetworkManager::Instance->SendDataToServer(NetworkKey::Penance, nullptr,
                                               {this, &LobbyPanel::OnPenanceInfoReply}, replySeconds, 1);
}

void LobbyPanel::OnPenanceInfoReply(int, int resultCode) {
    // Without an answer the request is sent again when the player closes the popup.
    if (resultCode == NetworkManager::ServerNotRespondCode)
        return UiManager::Instance->ShowPopup<ReconnectPopup>(
            {.closeCallback = {this, &LobbyPanel::RequestPenanceInfo}});
    if (resultCode != 0 || Countdown(NetworkManager::Instance->PenanceEndTime).Left() <= TimeSpan()) return;
    // The message explains why a running search stops. Without one the countdown starts silently,
    // and Click_AutoMatching gives the message when the button is pressed.
    if (IsAutoMatching) {
        CancelAutoMatch();
        Say(LocalizeSystem::GetText(StringKey::Player_penance_find_match));
    }
    // Stops a clock or an earlier countdown, because both write to the same text.
    matchTimer.Cancel();
    PenanceCountdown(matchTimer);
}

Task<> LobbyPanel::PenanceCountdown(CancelSource&) {
    // From here until the time is up, Click_AutoMatching refuses to search.
    SetMatchMode(LobbyMatchMode::Penance);
    Countdown countdown(NetworkManager::Instance->PenanceEndTime);
    while (countdown.Left() > TimeSpan()) {
        autoMatchingText->text = countdown.Left().ToString(clockFormat);
        co_await countdown.NextSecond();
    }
    SetMatchMode(LobbyMatchMode::None);
    // The countdown has overwritten the button's name, so it is put back.
    autoMatchingText->text = LocalizeSystem::GetText(StringKey::Button_auto_matching);
}
