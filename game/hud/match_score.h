#pragma once

#include "game/core/string_key.h"
#include "game/hud/scoreboard_gameplay.h"

/// The clock of the match and the scores of both teams.
class MatchScore : public Component {
public:
    void UpdateMatchTimer();
    void ShowScores(int team1, int team2);

private:
    void OnStarted() override;
    /// As the room tells them: the match may have gone on without the player.
    void TakeScoresOfRoom();
    void Update() override;

    void ShowTime(bool ticks);
    static void WarnOnce(bool& isWarned, int missing, int margin, TextKey warning);

    Ref<ScoreboardGameplay> scoreboardGameplay;

    int shownSeconds = 0;
    bool isTeamANearWinShown = false, isTeamBNearWinShown = false;
};
