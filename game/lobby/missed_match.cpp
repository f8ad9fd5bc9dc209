// A match may go on without its player, who still sits in the lobby: he is led into it.

#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/data/match_records.h"
#include "game/data/room_records.h"
#include "game/lobby/lobby_panel.h"
#include "game/lobby/match_search.h"
#include "game/startup/game_manager.h"
#include "rules/game_modes.h"

namespace {

constexpr float replySeconds = 5;
constexpr float secondsUntilNextCheck = 5;
constexpr int mostChecks = 5;

}  // namespace

/// Others move already.
void MatchSearch::OnMatchTrafficInLobby(int key, int) {
    const NetworkMessageHandler own{this, &MatchSearch::OnMatchTrafficInLobby};
    // Traffic comes in a stream, and one message is enough: each further one would set the count
    // back and restart the wait. The other search handlers stay.
    for (const int traffic :
         std::vector<int>{NetworkKey::OtherPlayerMoved, NetworkKey::PlayerSpawned, NetworkKey::BotSpawned})
        NetworkManager::Instance->RemoveResponseHandler(traffic, own);
    FirebaseManager::LogErrorWithKey("CheckMatchInfo", "networkDataKey: " + std::to_string(key),
                                     NetworkManager::PlayerData->N, "");
    matchCheckCount = 0;
    CheckMatchAgain();
}

void MatchSearch::CheckMatchAgain() {
    // At most one check may wait at a time, so the old one goes first.
    StopMatchCheck();
    CheckMatchInfo(matchCheck);
}

void MatchSearch::StopMatchCheck() {
    matchCheck.Cancel();
    // Hides the loading screen only if a waiting check has shown it, and leaves alone one that was
    // shown for another reason.
    if (std::exchange(isCheckingMatch, false)) GameManager::ShowLoading(false);
}

Task<> MatchSearch::CheckMatchInfo(CancelSource&) {
    // The count rises before the test, so four checks wait and ask, and the fifth call gives up,
    // after at least 20 seconds of waiting.
    if (++matchCheckCount >= mostChecks) {
        FirebaseManager::LogErrorWithKey("IECheckMatchInfo error", "IECheckMatchInfo",
                                         NetworkManager::PlayerData->N, "");
        GameEventHub::Trigger(GameEvent::Find_New_Match);
        co_return;
    }
    isCheckingMatch = true;
    GameManager::ShowLoading(true);
    co_await Seconds(secondsUntilNextCheck);
    isCheckingMatch = false;
    GameManager::ShowLoading(false);
    if (GameManager::MapIndex == -1)  // else it has begun
        NetworkManager::Instance->RequestSpawnInfo({this, &MatchSearch::OnSpawnInfoReply}, replySeconds);
}

void MatchSearch::OnSpawnInfoReply(int resultCode, const Shared<SpawnInfoReply>& info) {
    const auto& network = *NetworkManager::Instance;
    // The search may have ended while the request was under way.
    if (!LobbyPanel::IsAutoMatching) return;
    // An error, a room that is not playing or a missing spawn all lead to another check, which
    // counts towards the limit.
    if (resultCode != 0 || network.CurrentRoomState != RoomState::Playing || !info || info->TId <= 0)
        return CheckMatchAgain();
    // The match runs but its players are not known here, so the room is entered anew instead of
    // starting the game directly.
    if (network.PlayersInRoom.empty()) return RejoinMatch();
    const int map = info->MId;
    ResetMatchmakingUi();
    GameManager::Instance->StartNewGame(map, network.MatchStartTime);
}

/// The server tells the room and the teams anew.
void MatchSearch::RejoinMatch() {
    auto& network = *NetworkManager::Instance;
    network.SendDataToServer(NetworkKey::EnterRoom, EnterRoomRequest{.TId = network.MatchId},
                             {this, &MatchSearch::OnRejoinReply}, replySeconds, 1);
}

void MatchSearch::OnRejoinReply(int, int resultCode) {
    // Success needs nothing here, because the search handlers react to what the server sends next.
    // A failure uses up one more check.
    if (resultCode != 0 && LobbyPanel::IsAutoMatching) CheckMatchAgain();
}

/// The match that was found cannot be played. In a room of friends, that says so.
void MatchSearch::OnFindNewMatch() {
    // Taken before the room is left, since its mode decides at the end whether to show the
    // message.
    const auto room = NetworkManager::Instance->RoomInfoRespondData;
    ResetMatchmakingUi();
    NetworkManager::Instance->LeaveRoom(LeaveRoomRequest::LeaveRoomType_LoadDataGameplayFailed, {});
    if (!room || !IsForFriends(room->GameMode)) SayNothingFound();
}
