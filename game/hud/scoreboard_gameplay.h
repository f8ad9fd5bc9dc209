#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/time/routine.h"
#include "engine/time/tween.h"

/// The time left and the scores, at the top of the screen. It looks different in each kind of match.
class ScoreboardGameplay : public Component {
public:
    void SetTimeRemain(const std::string& text, Color color, bool punch);
    /// Warns of a team that has nearly won.
    void SetTeamScores(const std::string& teamA, bool warnA, const std::string& teamB, bool warnB);
    void SetContentionProgress(int team, float ratio);
    void SetOccupyFlags(int team1Zones, int team2Zones);
    void Click_ShowScoreBoard();

private:
    void OnCreated() override;

    struct Look {
        Ref<Text> timeRemain, teamAScore, teamBScore;
    };
    Look ChooseLook() const;
    Routine Pulse();
    void Punch(const Ref<Text>& text) const;

    Vec3 matchTimeRemainScale{0.5f, 0.5f, 0.5f};
    float matchTimeRemainScaleTime = 0.35f;
    std::vector<Color> scoreColor;  // of the other team, of the own one, of one that has nearly won
    std::vector<Ref<Object>> coverScoreTeamA, coverScoreTeamB;  // on the other team's score

    Ref<Object> teamDeathmatchMode;
    Ref<Text> teamDeathmatchModeTimeRemainText, teamAScoreTeamDeathmatchMode, teamBScoreTeamDeathmatchMode;

    Ref<Object> contentionMode;
    Ref<Text> contentionModeTimeRemainText, teamAScoreContentionMode, teamBScoreContentionMode;
    std::vector<Ref<Object>> teamAContentionProgress, teamBContentionProgress;

    Ref<Object> occupyMode;
    Ref<Text> occupyModeTimeRemainText, teamAScoreOccupyMode, teamBScoreOccupyMode;
    std::vector<Ref<Image>> flags;
    std::vector<Shared<Texture>> flagSprites;  // of nobody, team 1, team 2

    Look look;
    bool isTeamAPulsing = false, isTeamBPulsing = false;
};
