/*
 * Shows time, scores and progress in one of three layouts, chosen once from the goal of the game
 * mode. OnCreated switches the layouts and keeps the texts of the active one in look; the setters
 * for time and scores write through it and need no case for the mode. A team that is close to
 * winning changes colour and may start Pulse, which runs until the match is no longer being
 * played.
 */
#include "game/hud/scoreboard_gameplay.h"

#include "game/core/app_state.h"
#include "game/hud/hud_rules.h"
#include "game/match/scoreboard_in_game_popup.h"
#include "game/net/network_manager.h"
#include "game/ui/ui_manager.h"
#include "rules/game_modes.h"

COMPONENT(ScoreboardGameplay, matchTimeRemainScale, matchTimeRemainScaleTime, scoreColor, coverScoreTeamA,
          coverScoreTeamB, teamDeathmatchMode, teamDeathmatchModeTimeRemainText, teamAScoreTeamDeathmatchMode,
          teamBScoreTeamDeathmatchMode, contentionMode, contentionModeTimeRemainText,
          teamAScoreContentionMode, teamBScoreContentionMode, teamAContentionProgress,
          teamBContentionProgress, occupyMode, occupyModeTimeRemainText, teamAScoreOccupyMode,
          teamBScoreOccupyMode, flags, flagSprites, Click_ShowScoreBoard)

void ScoreboardGameplay::OnCreated() {
    const auto goal = GoalOf(AppState::CurrentGameMode);
    contentionMode->SetActive(goal == Goal::Zone);
    occupyMode->SetActive(goal == Goal::Flags);
    teamDeathmatchMode->SetActive(goal != Goal::Zone && goal != Goal::Flags);
    // ChooseLook asks which layout is switched on, so it has to come after the three SetActive
    // calls.
    look = ChooseLook();
    SetContentionProgress(1, 0);
    SetContentionProgress(2, 0);
    SetOccupyFlags(0, 0);

    // Without player data the own team counts as B, like any TI other than 1.
    const bool isTeamA = NetworkManager::PlayerData && NetworkManager::PlayerData->TI == 1;
    look.teamAScore->color = scoreColor.at(isTeamA ? 1 : 0);
    look.teamBScore->color = scoreColor.at(isTeamA ? 0 : 1);
    for (const auto& cover : coverScoreTeamA) cover->SetActive(!isTeamA);
    for (const auto& cover : coverScoreTeamB) cover->SetActive(isTeamA);
}

ScoreboardGameplay::Look ScoreboardGameplay::ChooseLook() const {
    if (contentionMode->IsSwitchedOn())
        return {contentionModeTimeRemainText, teamAScoreContentionMode, teamBScoreContentionMode};
    if (occupyMode->IsSwitchedOn())
        return {occupyModeTimeRemainText, teamAScoreOccupyMode, teamBScoreOccupyMode};
    return {teamDeathmatchModeTimeRemainText, teamAScoreTeamDeathmatchMode, teamBScoreTeamDeathmatchMode};
}

void ScoreboardGameplay::SetTimeRemain(const std::string& text, Color color, bool punch) {
    look.timeRemain->text = text;
    look.timeRemain->color = color;
    if (punch) Punch(look.timeRemain);
}

// It grows at once and comes back.
void ScoreboardGameplay::Punch(const Ref<Text>& text) const {
    // The jump starts from the plain size, not the present one, so punches that overlap do not add
    // up. With the default values the text leaps to 1.5 and is back at 1 after 0.35 seconds.
    text->object->SetLocalScale(Vec3{1, 1, 1} + matchTimeRemainScale);
    Tween::Scale(text->object, {1, 1, 1}, {.seconds = matchTimeRemainScaleTime, .ease = Ease::OutQuart});
}

// Only the first team that comes so far pulses.
void ScoreboardGameplay::SetTeamScores(const std::string& teamA, bool warnA, const std::string& teamB,
                                       bool warnB) {
    look.teamAScore->text = teamA;
    look.teamBScore->text = teamB;
    if (warnA) look.teamAScore->color = scoreColor.at(2);
    if (warnB) look.teamBScore->color = scoreColor.at(2);
    if (!warnA && !warnB) return;
    // The colours are already set here, so a second team that comes close still changes colour
    // without pulsing. If both are warned in the same call, team A pulses.
    if (isTeamAPulsing || isTeamBPulsing || !object->IsActive()) return;
    (warnA ? isTeamAPulsing : isTeamBPulsing) = true;
    Pulse();
}

Routine ScoreboardGameplay::Pulse() {
    while (IsMatchPlaying()) {
        Punch(isTeamAPulsing ? look.teamAScore : look.teamBScore);
        co_await Seconds(0.5);
    }
    // Cleared only at the end of the routine, which keeps SetTeamScores from starting a second one
    // beside it.
    isTeamAPulsing = isTeamBPulsing = false;
}

void ScoreboardGameplay::SetContentionProgress(int team, float ratio) {
    const auto& pips = team == 1 ? teamAContentionProgress : teamBContentionProgress;
    // The cast drops the fraction: a ratio of 0.37 gives 3.7 and lights three pips.
    const int steps = static_cast<int>(ratio * 10);
    for (int i = 0; i < std::ssize(pips); ++i) pips[static_cast<std::size_t>(i)]->SetActive(i < steps);
}

// One team fills them from the left, the other from the right.
void ScoreboardGameplay::SetOccupyFlags(int team1Zones, int team2Zones) {
    const int count = static_cast<int>(flags.size());
    for (int i = 0; i < count; ++i) {
        // With 5 flags, 2 zones for team 1 and 1 for team 2, flags 0 and 1 go to team 1, flags 2
        // and 3 to nobody and flag 4 to team 2.
        const std::size_t owner = i < team1Zones ? 1 : i < count - team2Zones ? 0 : 2;
        flags[static_cast<std::size_t>(i)]->sprite = flagSprites.at(owner);
    }
}

void ScoreboardGameplay::Click_ShowScoreBoard() { UiManager::Instance->ShowPopup<ScoreboardInGamePopup>(); }
