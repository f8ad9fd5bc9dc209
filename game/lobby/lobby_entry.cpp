/*
 * Leads the player through what awaits him in the lobby, one thing at a time: a new level, then an
 * outdated race, then the day's ranking, then the notices. Begin starts this and GoOn takes it up
 * again when he returns; each starts at most one check and leaves the rest to its reply. hasBegun
 * tells whether the start got past a new level, and hasRankingFailed keeps a failed ranking check
 * from being repeated. After a match, ShowPostMatchPopups shows the new level or goes on to the
 * next battle.
 */
#include "game/lobby/lobby_entry.h"

#include "game/characters/character_level_up_panel.h"
#include "game/common/common_utils.h"
#include "game/core/game_event_hub.h"
#include "game/core/save_load_data.h"
#include "game/data/ranking_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/room_records.h"
#include "game/events/check_show_inform_lobby_manager.h"
#include "game/events/race_system.h"
#include "game/lobby/lobby_panel.h"
#include "game/lobby/player_plate.h"
#include "game/offline/tutorial_controller.h"
#include "game/results/scoreboard_panel.h"
#include "game/rooms/room_entrance.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/ui/ui_manager.h"

COMPONENT(LobbyEntry, panel, plate)

namespace {

constexpr float replySeconds = 5;

/// A day without a check, or none ever.
bool IsRankingCheckDue() {
    DateTime checked;
    CommonUtils::TryParseDate(SaveLoadData::Data.lastDateCheckRankingLobby, checked);
    // Whole days are compared, not hours: after a check at 23:50 the next one is due at 00:10,
    // since the dates lie one day apart.
    return RemoteConfigManager::Config->EFR &&
           (NetworkManager::GetServerTime().Date() - checked).TotalDays() >= 1;
}

void NoteRankingCheck(DateTime time) {
    SaveLoadData::Data.lastDateCheckRankingLobby = time.Date().ToString("yyyy-MM-dd HH:mm:ss");
}

/// The player has not seen it yet.
bool HasNewLevel() {
    const int lastLevel = SaveLoadData::Data.LastCharacterLevel;
    // -1 stands for no level noted yet, which is nothing to celebrate. With 4 noted and 5 reached,
    // the level is new.
    return lastLevel != -1 && lastLevel < NetworkManager::PlayerData->CurrentCharacterLevel;
}

}  // namespace

// ---- The day's checks

void LobbyEntry::OnCreated() {
    signedIn = NetworkManager::GetServerTime();
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, [this] { WakeUp(); }});
}

/// A phone may have slept in the lobby over night.
Routine LobbyEntry::WakeUp() {
    // Taken before the wait, so that it holds the time of the reconnection and not that of the
    // closed popup.
    signedIn = NetworkManager::GetServerTime();
    co_await Until([] { return !GamePopup::isConnectionPopupShowing; });
    // If something else lies on top, nothing starts now; GoOn makes the same check when he comes
    // back.
    if (IsRankingCheckDue() && GamePopup::GetTop() == panel) GoOn();
}

void LobbyEntry::Begin() {
    // Stays false while a new level waits, so that GoOn comes through here again.
    hasBegun = !HasNewLevel();  // which is celebrated first
    if (!hasBegun) return;
    // The notices wait for the race's reply, which starts them in OnRaceKnown.
    if (RaceSystem::Instance->needRefresh || RaceSystem::Instance->HasRaceEnded()) return RefreshRace(false);
    if (!hasRankingFailed && IsRankingCheckDue()) return CheckRankingDaily();
    CheckShowInformLobbyManager::Instance->StartNoticeChain();
    RaceSystem::FollowOwnRace();
}

void LobbyEntry::GoOn() {
    if (!hasBegun) return Begin();
    const auto race = RaceSystem::Instance;
    // A race that has merely ended is renewed silently. Only needRefresh brings the notices again.
    if (race->needRefresh || race->HasRaceEnded()) return RefreshRace(!race->needRefresh);
    if (!hasRankingFailed && IsRankingCheckDue()) return CheckRankingDaily();
    RaceSystem::FollowOwnRace();
}

void LobbyEntry::RefreshRace(bool skipNoticeChain) {
    // Whoever has signed in has the rankings of that day, too.
    if (std::exchange(RaceSystem::Instance->needRefresh, false)) NoteRankingCheck(signedIn);
    RaceSystem::RaceStandingsCallback done;
    if (!skipNoticeChain) done = {this, &LobbyEntry::OnRaceKnown};
    RaceSystem::Instance->RequestRaceInfo(done);
}

/// Whoever has gone to another screen meanwhile is told when he comes back.
void LobbyEntry::OnRaceKnown() {
    // If he is elsewhere, the start is taken back, and GoOn begins anew.
    hasBegun = object->IsActive();
    if (hasBegun) CheckShowInformLobbyManager::Instance->StartNoticeChain();
}

void LobbyEntry::CheckRankingDaily() {
    GameManager::ShowLoading(true);
    // Noted before the reply, so that the check is not due again while it is under way.
    // GoOnWithoutRanking takes the note back.
    NoteRankingCheck(NetworkManager::GetServerTime());
    auto& network = *NetworkManager::Instance;
    network.SendDataToServer(NetworkKey::RankingConfig, nullptr, {}, replySeconds, 1);
    network.SendDataToServer(NetworkKey::PreviousRanks, nullptr, {this, &LobbyEntry::OnPreviousRankReply},
                             replySeconds, 1);
}

void LobbyEntry::OnPreviousRankReply(int, int resultCode) {
    auto& network = *NetworkManager::Instance;
    GameManager::ShowLoading(false);
    if (resultCode != 0) return GoOnWithoutRanking();
    // Without a previous rank there is no result to ask for.
    if (network.PreviousRankRespondData->lstPreviousRank.empty())
        return CheckShowInformLobbyManager::Instance->StartNoticeChain();
    // The loading screen was taken away above and is needed for the second request.
    GameManager::ShowLoading(true);
    network.SendDataToServer(NetworkKey::RankingResult, nullptr, {this, &LobbyEntry::OnRankRewardReply},
                             replySeconds, 1);
}

void LobbyEntry::OnRankRewardReply(int, int resultCode) {
    GameManager::ShowLoading(false);
    if (resultCode != 0) return GoOnWithoutRanking();
    const auto notices = CheckShowInformLobbyManager::Instance;
    const bool hasResult = !NetworkManager::Instance->RankingResultRespondData->lstData.empty();
    hasResult ? notices->StartWithRankingResult() : notices->StartNoticeChain();
    plate->ShowPreviousRankMedals();
}

/// The next visit to the lobby asks again.
void LobbyEntry::GoOnWithoutRanking() {
    // The flag stops further tries from this component, while the emptied date leaves the check
    // due.
    hasRankingFailed = true;
    SaveLoadData::Data.lastDateCheckRankingLobby.clear();
    CheckShowInformLobbyManager::Instance->StartNoticeChain();
}

// ---- After a match

void LobbyEntry::ShowPostMatchPopups() {
    if (HasNewLevel()) {
        // No hint of the lobby may come up over the celebration; closing it allows them again.
        TutorialController::isLobbyTutorialAllowed = false;
        const auto allow = [] { TutorialController::isLobbyTutorialAllowed = true; };
        // A requested next battle is not touched here and stays for a later call.
        return UiManager::Instance->ShowPopup<CharacterLevelUpPanel>({.closeCallback = {this, allow}});
    }
    if (!ScoreboardPanel::isNextBattleRequested || !object->IsActive()) return;
    const auto check = LobbyPanel::CheckEquipmentForMatch(*NetworkManager::PlayerData);
    if (check.code == 0) {
        WaitReadyRoutine();
    } else {
        // Dropped, so that the match does not start by itself once the equipment fits.
        ScoreboardPanel::isNextBattleRequested = false;
        panel->ShowUnfitEquipment(check);
    }
}

Routine LobbyEntry::WaitReadyRoutine() {
    co_await Until([] { return !ChangeSceneManager::IsChangingScene; });
    if (!std::exchange(ScoreboardPanel::isNextBattleRequested, false)) co_return;  // another one was faster
    // Taken out before the connection is tested, so that a lost connection drops the request and
    // the room together.
    const auto room = std::exchange(ScoreboardPanel::friendsRoom, nullptr);
    if (!NetworkManager::Instance->IsConnected()) co_return;
    // Without a friend's room the search for a match starts.
    if (!room) co_return panel->ToggleAutoMatch();
    RoomEntrance::Instance->Enter(NetworkKey::JoinRoom,
                                  JoinRoomRequest{.RID = room->TId, .PS = room->Password});
}
