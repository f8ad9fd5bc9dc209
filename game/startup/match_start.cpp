// The game manager leads into a match and back.

#include "engine/data/text.h"
#include "engine/time/time.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/match_result_records.h"
#include "game/data/room_records.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/countdown_start_popup.h"
#include "game/match/gameplay.h"
#include "game/match/player_entry.h"
#include "game/net/session_host.h"
#include "game/results/scoreboard_panel.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/confirm_popup.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"
#include "rules/game_modes.h"

namespace {

constexpr double longestWait = 15;  // for what is missing of the players
constexpr float secondsUntilNextTry = 3;
constexpr float secondsOfResult = 5;  // for the banner and the poses

std::string ScreenOf(GameMode mode) {
    switch (GoalOf(mode)) {
        case Goal::Zone:
            return "gamemode_chiem";
        case Goal::Flags:
            return "gamemode_cuop_co";
        default:
            return "gamemode_dau_doi";
    }
}

}  // namespace

// ---- What must be known of the players: their teams, and what their weapons can do

void GameManager::StartNewGame(int mapIndex, DateTime startTime) {
    // Any MapIndex but -1 belongs to a start that has not been cleared yet, and a further one is
    // dropped.
    if (MapIndex != -1) return;
    LobbyPanel::IsAutoMatching = false;
    MapIndex = mapIndex;
    MatchStartTime = startTime;
    LoadGameplayData();  // a search has begun it before
    // The number marks this wait: when a later start raises matchCount, the older loop ends
    // without starting a match.
    StartWhenPlayersAreKnown(++matchCount);
}

/// Who is in the room counts anew in each frame: players leave it meanwhile, or it is gone.
Task<> GameManager::StartWhenPlayersAreKnown(int match) {
    // nextTry begins as now, so the first frame already asks; after that it is about every 3
    // seconds.
    double begin = Time::RealNow(), nextTry = begin;
    ShowLoading(true);
    while (MapIndex >= 0 && match == matchCount && !ArePlayersKnown()) {
        const double now = Time::RealNow();
        if (SessionHost::Instance->IsReconnecting()) begin = now;  // he is told of the room anew
        // An answer under way extends the wait beyond 15 seconds, and the asking goes on
        // meanwhile. GiveUpStart sets MapIndex to -1, which ends the loop after the next frame.
        if (now - begin >= longestWait && !IsAnswerDue()) {
            GiveUpStart();
        } else if (now >= nextTry) {
            AskAboutPlayers();
            nextTry = now + secondsUntilNextTry;
        }
        co_await NextFrame();
    }
    ShowLoading(false);
    // After GiveUpStart this still calls StartMatch, which turns back at once because MapIndex is
    // negative.
    if (match == matchCount) StartMatch();
}

// Also true when the room is empty, so the wait does not hang on players who have left.
bool GameManager::ArePlayersKnown() {
    return std::ranges::all_of(NetworkManager::Instance->PlayersInRoom, [](const auto& entry) {
        return entry.second->TI > 0 && entry.second->GetDataWeaponStatus == WeaponInfoLoadState::Success;
    });
}

/// After a silence of the line it comes late, and the match goes on meanwhile.
bool GameManager::IsAnswerDue() {
    return std::ranges::any_of(NetworkManager::Instance->PlayersInRoom, [](const auto& entry) {
        return entry.second->GetDataWeaponStatus == WeaponInfoLoadState::Getting;
    });
}

void GameManager::AskAboutPlayers() {
    // A copy, so that the loop holds even if a request changes PlayersInRoom.
    const auto players = NetworkManager::Instance->PlayersInRoom;
    for (const auto& [name, player] : players) {
        player->TryGetInfoAllWeapon({}, 1);
        if (player->TI <= 0) NetworkManager::Instance->RequestPlayerInfo(name, {});
    }
}

void GameManager::GiveUpStart() {
    // Reset before the event, so that StartNewGame accepts a match that follows from it.
    MapIndex = -1;
    const auto hasNoTeam = [](const auto& entry) { return entry.second->TI <= 0; };
    const bool isOfTeams = std::ranges::any_of(NetworkManager::Instance->PlayersInRoom, hasNoTeam);
    // The number in front tells whether some player still had no team or only weapon data was
    // lacking.
    FirebaseManager::LogError("Get data player too long",
                              Join(isOfTeams ? "3: " : "1: ", NetworkManager::PlayerData->N));
    GameEventHub::Trigger(GameEvent::Find_New_Match);
}

// ---- Into the match

void GameManager::StartMatch() {
    if (MapIndex < 0) return;
    const auto room = NetworkManager::Instance->RoomInfoRespondData;
    CurrentGameMode = room->GameMode;
    const auto mode = GameData::GameModeDatas.find(CurrentGameMode);
    // The mode is looked up before its maps are counted. Three maps allow a MapIndex of 0 to 2;
    // ssize is signed like MapIndex, so the two compare as expected.
    if (mode == GameData::GameModeDatas.end() || MapIndex >= std::ssize(mode->second->mapNames)) {
        FirebaseManager::LogError("Start New Game", Join("MapIndex: ", std::to_string(MapIndex),
                                                         " - GameModePlay: ", NameOf(CurrentGameMode)));
        MapIndex = -1;
        return GameEventHub::Trigger(GameEvent::Find_New_Match);
    }
    const auto& player = *NetworkManager::PlayerData;
    // What RefreshEquipment compares with after the match: the TU of the first slot of each kind.
    // Nothing of an earlier match may remain in it.
    matchConsumableUnits.clear();
    leaveDurabilityLoss = 0;
    for (const auto& item : player.WE) {
        if (item->MainItemType == MainItemType::Items && !matchConsumableUnits.contains(item->SIID))
            matchConsumableUnits[item->SIID] = item->TU;
    }
    if (CurrentGameMode == GameMode::RANDOM) return;
    FirebaseManager::LogScreen("gameplay", ScreenOf(CurrentGameMode));
    // CID counts from 1, so a CID of 1 is entry 0; at throws for one outside the table.
    ++SaveLoadData::Data.TotalGamePlayedPerClass.at(player.CID - 1);
    ChangeSceneManager::Instance->ChangeScene(
        {.target = SceneType::Gameplay,
         .sceneNames = {mode->second->mapNames[MapIndex], SceneNames::Gameplay},
         .onChangeSceneDone = {this, &GameManager::OnMatchSceneReady}});
}

// Runs when the scenes are there, and again after each repeated load of the data. The room may
// have been cancelled or decided meanwhile, so its state is read anew each time, and a cancelled
// room is dealt with before the player is asked to load again.
void GameManager::OnMatchSceneReady() {
    if (NetworkManager::Instance->CurrentRoomState == RoomState::Cancel)
        return SessionHost::Instance->ShowMatchCancelled();
    if (GameData::LoadGameplayDataState != GameData::LoadGameplayDataState_LoadSuccess)
        return OfferToLoadAgain({this, &GameManager::RetryLoadGameplayData},
                                {this, &GameManager::LeaveRoomToLobby});
    // The match ended during the loading. This path returns before OnGameplayOver is registered,
    // so it calls ReturnAfterMatch itself.
    if (NetworkManager::Instance->CurrentRoomState == RoomState::Result) {
        GameEventHub::Trigger(GameEvent::Gameplay_Over);
        ReturnAfterMatch(secondsOfResult);
        return;
    }
    GameEventHub::Register(GameEvent::Gameplay_Over, {this, &GameManager::OnGameplayOver});
    // SecondsSince is negative for a start that lies ahead: with 4 seconds to go it gives -4, and
    // left is 4.
    const auto left = static_cast<float>(-NetworkManager::SecondsSince(MatchStartTime));
    const bool hasBegun = Gameplay::Current->State != GameplayState::None;  // the news came while it loaded
    if (left <= 0 || hasBegun) return PlayerEntry::Instance->StartGameplay();
    UiManager::Instance->ShowPopup<CountdownStartPopup>();
    // The news of the start, and the countdown, may get lost with the connection.
    constexpr float patience = 3;
    // With 4 seconds left, the spawn is requested after 7.
    PlayerEntry::Instance->RequestSpawnAfter(left + patience);
}

void GameManager::OfferToLoadAgain(Callback<> onRetry, Callback<> onCancel) {
    const ConfirmPopupData question{
        .content = LocalizeSystem::GetText(StringKey::Loading_data_gameplay_failed),
        .confirmText = LocalizeSystem::GetText(StringKey::Button_retry),
        .onConfirm = std::move(onRetry),
        .showCancelButton = true,
        .onCancel = std::move(onCancel),
    };
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = question});
}

void GameManager::RetryLoadGameplayData() {
    ShowLoading(true);
    GameData::LoadGameplayData({this, &GameManager::OnGameplayDataLoaded});
}

void GameManager::OnGameplayDataLoaded() {
    ShowLoading(false);
    OnMatchSceneReady();
}

// ---- Back to the lobby

// A request to leave that is still under way no longer moves the player, nor covers the last picture.
void GameManager::OnGameplayOver() {
    NetworkManager::Instance->RemoveResponseHandler(NetworkKey::LeaveRoom,
                                                    {this, &GameManager::OnLeaveRoomReply});
    ShowLoading(false, 0, true);
    ReturnAfterMatch(secondsOfResult);
}

Task<> GameManager::ReturnAfterMatch(float seconds) {
    // Remembered in order to notice, after the waits, that something else has changed the scene.
    const auto scene = ChangeSceneManager::CurrentSceneType;
    // Compares with the units recorded by StartMatch and takes the wear from the match result, if
    // there is one by now.
    if (AppState::HasServer) RefreshInventory();
    co_await Seconds(seconds);
    const auto& host = *SessionHost::Instance;  // without the server the result would end at once
    // While the connection is being restored or its loss is shown, the player stays in this scene.
    co_await Until([&] { return !host.IsReconnecting() && !host.IsLossShown(); });
    if (ChangeSceneManager::CurrentSceneType != scene) co_return;  // the player is back at the start
    // Only a match with a result leads to the scoreboard; its popup is preloaded before the scene
    // changes.
    if (NetworkManager::Instance->MatchResultRespondData) {
        UiManager::Instance->PreloadPopup<ScoreboardPanel>({this, &GameManager::GoToScoreboard});
    } else {
        ChangeSceneManager::Instance->GoToMainMenu();
    }
}

void GameManager::GoToScoreboard() {
    // Gameplay::Current is taken now, before the scene of the match is replaced, because the popup
    // opens only after the new scene has loaded.
    ChangeSceneManager::Instance->ChangeScene(
        {.target = SceneType::Scoreboard,
         .sceneNames = {SceneNames::Scoreboard},
         .onSceneLoaded = {this, [match = Gameplay::Current] {
                               UiManager::Instance->ShowPopup<ScoreboardPanel>({.data = match});
                           }}});
}
