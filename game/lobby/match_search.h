#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/time/task.h"
#include "game/net/network_manager.h"

using SpawnInfoReply = struct Respond55;

/// What the play button is doing. During a penance it counts down, and nobody can search.
ENUM(LobbyMatchMode, None, Create_Room, Auto_Match, Penance)

/// The play button of the lobby searches a match for the chosen mode, and leads into one that has begun
/// without its player. Others ask LobbyPanel::IsAutoMatching.
class MatchSearch : public Component {
public:
    /// Searches, or ends the search.
    void Toggle();
    void Cancel();
    /// The server no longer searches either.
    void ResetMatchmakingUi();

    void RequestPenanceInfo();
    bool IsPenalized() const { return matchMode == LobbyMatchMode::Penance; }

private:
    void OnCreated() override;
    void OnReconnected();

    void StartAutoMatch();
    NetworkManager::HandlersByKey SearchHandlers();
    void OnAutoMatchReply(int key, int resultCode);
    void OnMatchmakingStarted(int key, int resultCode);
    void OnRoomInfoReceived(int key, int resultCode);
    void OnTeamAssigned();
    void OnCancelMatchReply();
    static void SayNothingFound();
    void SetMatchMode(LobbyMatchMode mode);
    void ShowSearchTime();
    void ShowPlayersInRoom();
    Task<> MatchmakingTimer(CancelSource& cancel);

    // ---- What a match needs
    void OnGameplayDataLoaded();
    void LoadAgain();

    // ---- Who has left matches must wait
    void OnPenanceInfoReply(int key, int resultCode);
    void ShowPenance(bool isOn);
    Task<> PenanceCountdown(CancelSource& cancel);

    // ---- A match that has begun without the player
    void OnMatchTrafficInLobby(int key, int resultCode);
    void CheckMatchAgain();
    void StopMatchCheck();
    Task<> CheckMatchInfo(CancelSource& cancel);
    void OnSpawnInfoReply(int resultCode, const Shared<SpawnInfoReply>& info);
    void RejoinMatch();
    void OnRejoinReply(int key, int resultCode);
    void OnFindNewMatch();

    Ref<Text> autoMatchingText;
    Ref<Object> lockFindMatch;  // over the button during a penance
    Ref<Text> penanceText;      // what is left of it
    Ref<Object> estimatedTime;  // why the search takes a while
    Ref<Object> playerInRoom;
    std::vector<Ref<Image>> playerInRoomIcons;
    Color playerInRoomEnableColor, playerInRoomDisableColor;

    LobbyMatchMode matchMode = LobbyMatchMode::None;
    CancelSource matchTimer;       // of what counts on the button
    int matchElapsedSeconds = -1;  // of the search; -1: it does not count yet
    bool isRefused = false;        // the search, which is tried again
    bool knowsPenance = false;     // the player has been told
    CancelSource matchCheck;
    int matchCheckCount = 0;
    bool isCheckingMatch = false;  // waits to ask
};
