#pragma once

#include "game/core/string_key.h"
#include "game/hud/scoreboard_gameplay.h"

/// The clock of the match and the scores of both teams.
class MatchScore : public Component {
public:
    void UpdateMatchTimer();
    /// As the room tells them: the match may have gone on without the player.
    void TakeScoresOfRoom();
    void UpdateTeamScores(int scoreTeam1, int scoreTeam2);
    void UpdateTeamScoresScaled(int valueTeam1, int valueTeam2);
    void UpdateTeamScoresScaledAlt(int valueTeam1, int valueTeam2);

private:
    void OnStarted() override;
    void Update() override;

    void ShowTime(bool ticks);
    struct Goal {
        int score;
        int margin;  // so near to it others are warned
        StringKey warningTeam1, warningTeam2;
    };
    void Show(int score1, int score2, const Goal& goal);
    static void WarnOnce(bool& isWarned, int missing, int margin, StringKey warning);

    Ref<ScoreboardGameplay> scoreboardGameplay;

    int shownSeconds = 0;
    bool isTeamANearWinShown = false, isTeamBNearWinShown = false;
};
