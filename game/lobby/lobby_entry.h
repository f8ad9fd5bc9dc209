#pragma once

#include "engine/object/object.h"
#include "engine/time/routine.h"

class LobbyPanel;
class PlayerPlate;

/// What awaits the player on the home of the lobby: the checks of a new day, the notices, and what a match
/// has brought.
class LobbyEntry : public Component {
public:
    void Begin();
    /// He comes back from another screen, while time goes on.
    void GoOn();
    void ShowPostMatchPopups();

private:
    void OnCreated() override;
    Routine WakeUp();
    void RefreshRace(bool skipNoticeChain);
    void OnRaceKnown();
    void CheckRankingDaily();
    void OnPreviousRankReply(int key, int resultCode);
    void OnRankRewardReply(int key, int resultCode);
    void GoOnWithoutRanking();
    Routine WaitReadyRoutine();

    bool hasBegun = false;  // else a new level or another screen comes first
    bool hasRankingFailed = false;
    DateTime signedIn;  // when the session has last got all rankings
    Ref<LobbyPanel> panel;
    Ref<PlayerPlate> plate;
};
