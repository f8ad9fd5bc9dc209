// The play button of the lobby searches a match for the chosen mode.

#include <cmath>

#include "engine/data/format.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/sound_manager.h"
#include "game/data/game_data.h"
#include "game/lobby/lobby_panel.h"
#include "game/lobby/main_menu_ui.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

namespace {

constexpr float replySeconds = 5;
constexpr float secondsUntilNextTry = 10;
constexpr int longestSearch = 50;  // seconds in which refusals are tried again
constexpr int isPenalized = -1;    // an answer to the search

void Say(const std::string& text) {
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = ConfirmPopupData{.content = text}});
}

std::string MinutesAndSeconds(int seconds) { return Format("{0:00}:{1:00}", seconds / 60, seconds % 60); }

}  // namespace

void LobbyPanel::Click_AutoMatching() {
    SoundManager::PlaySfx(SoundId::click_button);
    if (MainMenuUi::Instance) MainMenuUi::Instance->ForgetInvitation();
    if (isPenanceShown) return Say(LocalizeSystem::GetText(StringKey::Player_penance_find_match));
    const auto check = CheckEquipmentForMatch(*characterData);
    if (check.code != 0) return Say(check.text);
    ToggleAutoMatch();
}

void LobbyPanel::ToggleAutoMatch() {
    if (IsAutoMatching) return CancelAutoMatch();
    NetworkManager::Instance->ResetRoomState();
    StartAutoMatch();
}

void LobbyPanel::StartAutoMatch() {
    GameManager::Instance->LoadGameplayData();  // the way into the match waits for it
    GameManager::ShowLoading(true);
    IsAutoMatching = true;
    GameManager::CurrentGameMode = SaveLoadData::Data.LastGameModePlay;
    auto& network = *NetworkManager::Instance;
    network.AddResponseHandlers(SearchHandlers());
    network.SendDataToServer(NetworkKey::AutoMatch,
                             Request25{std::string(NameOf(GameManager::CurrentGameMode))},
                             {this, &LobbyPanel::OnAutoMatchReply}, replySeconds, 1);
}

NetworkManager::HandlersByKey LobbyPanel::SearchHandlers() {
    return {{NetworkKey::MatchFound, {this, &LobbyPanel::OnMatchmakingStarted}},
            {NetworkKey::Room, {this, &LobbyPanel::OnRoomInfoReceived}},
            {NetworkKey::TeamChanged, {this, &LobbyPanel::OnTeamAssigned}}};
}

void LobbyPanel::OnAutoMatchReply(int, int resultCode) {
    GameManager::ShowLoading(false);
    if (resultCode == 0) return;
    if (resultCode == isPenalized) {
        EndSearch();
        return RequestPenanceInfo();
    }
    ShowSearchTime();
    if (matchElapsedSeconds < longestSearch)
        return CallAfter(secondsUntilNextTry, {this, &LobbyPanel::StartAutoMatch});
    CancelAutoMatch();
    Say(LocalizeSystem::GetText(StringKey::Cannot_find_match));
}

void LobbyPanel::OnMatchmakingStarted(int key, int resultCode) {
    if (resultCode == 0) return ShowSearchTime();
    EndSearch();
    NetworkManager::ShowErrorPopup(key, resultCode);
}

void LobbyPanel::OnRoomInfoReceived(int key, int resultCode) {
    if (resultCode == 0) return ShowSearchTime();
    EndSearch();
    NetworkManager::ShowErrorPopup(key, resultCode);
}

// The room is complete when everybody has a team.
void LobbyPanel::OnTeamAssigned() {
    const auto& network = *NetworkManager::Instance;
    const auto room = network.RoomInfoRespondData;
    if (!room || NetworkManager::PlayerData->TI == 0) return;
    EndSearch();
    const bool isPlaying = network.CurrentRoomState == RoomState::Playing;
    const auto start =
        isPlaying ? network.MatchStartTime : NetworkManager::UnixMsToDateTime(static_cast<double>(room->TS));
    GameManager::Instance->StartNewGame(room->MId, start);
}

void LobbyPanel::CancelAutoMatch() {
    EndSearch();
    auto& network = *NetworkManager::Instance;
    network.SendDataToServer(NetworkKey::StopMatching, nullptr, {}, replySeconds, 1);
    network.LeaveRoom(Request30::LeaveRoomType_LoadDataGameplayFailed, {});
}

void LobbyPanel::EndSearch() {
    IsAutoMatching = false;
    matchElapsedSeconds = -1;
    searchTime.Stop();
    CancelCalls({this, &LobbyPanel::StartAutoMatch});
    NetworkManager::Instance->RemoveResponseHandlers(SearchHandlers());
    NetworkManager::Instance->RemoveResponseHandler(NetworkKey::AutoMatch,
                                                    {this, &LobbyPanel::OnAutoMatchReply});
    autoMatchingText->text = LocalizeSystem::GetText(StringKey::Button_auto_matching);
}

void LobbyPanel::ShowSearchTime() {
    if (matchElapsedSeconds < 0) searchTime = MatchmakingTimer();
}

Routine LobbyPanel::MatchmakingTimer() {
    for (const double start = Time::Now();; co_await Seconds(1)) {
        matchElapsedSeconds = static_cast<int>(std::floor(Time::Now() - start));
        autoMatchingText->text = MinutesAndSeconds(matchElapsedSeconds);
    }
}

// ---- Who has left matches must wait

void LobbyPanel::RequestPenanceInfo() {
    NetworkManager::Instance->SendDataToServer(NetworkKey::Penance, nullptr,
                                               {this, &LobbyPanel::OnPenanceInfoReply}, replySeconds, 1);
}

void LobbyPanel::OnPenanceInfoReply(int, int resultCode) {
    if (resultCode == 0 && !isPenanceShown && !IsAutoMatching) searchTime = PenanceCountdown();
}

Routine LobbyPanel::PenanceCountdown() {
    const auto left = [] {
        return -static_cast<int>(NetworkManager::SecondsSince(NetworkManager::Instance->PenanceEndTime));
    };
    for (; left() > 0; co_await Seconds(1)) {
        isPenanceShown = true;
        autoMatchingText->text = MinutesAndSeconds(left());
    }
    isPenanceShown = false;
    autoMatchingText->text = LocalizeSystem::GetText(StringKey::Button_auto_matching);
}
