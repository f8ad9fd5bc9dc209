/*
 * Keeps the clock and the team scores on the scoreboard. At the start it reads the scores of the
 * room and sets the clock; then Update redraws the clock whenever a new second begins. ShowScores
 * turns raw scores into shown ones and warns once for each team that comes close to winning.
 */
#include "game/hud/match_score.h"

#include "engine/data/format.h"
#include "engine/data/text.h"
#include "game/core/app_state.h"
#include "game/core/localize_system.h"
#include "game/core/sound_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/hud_rules.h"
#include "game/hud/indicator_controller.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/texts/indicator_in_game.h"
#include "rules/game_modes.h"

COMPONENT(MatchScore, scoreboardGameplay)

/// That a team has nearly won.
static std::pair<TextKey, TextKey> WarningsOf(Goal goal) {
    using namespace StringKey;
    switch (goal) {
        case Goal::Zone:
            return {Indicator_team_A_win_contention_mode, Indicator_team_B_win_contention_mode};
        case Goal::Flags:
            return {Indicator_team_A_win_occupy_mode, Indicator_team_B_win_occupy_mode};
        default:
            return {Indicator_team_A_win_team_deathmatch, Indicator_team_B_win_team_deathmatch};
    }
}

void MatchScore::OnStarted() {
    TakeScoresOfRoom();
    UpdateMatchTimer();
}

void MatchScore::TakeScoresOfRoom() {
    auto &score1 = Gameplay::Current->TeamScore1, &score2 = Gameplay::Current->TeamScore2;
    score1 = score2 = 0;
    // "3-5" gives 3 and 5. Text that does not split into two parts leaves both at 0.
    if (const auto scores = Parts(NetworkManager::StartScoreText, '-'); scores.size() == 2) {
        ReadNumber(scores[0], score1);
        ReadNumber(scores[1], score2);
    }
    if (GoalOf(AppState::CurrentGameMode) != Goal::None) ShowScores(score1, score2);
}

// ---- The clock

void MatchScore::UpdateMatchTimer() {
    // Update only follows the clock downwards from this number. Left at 0, it would never redraw,
    // and when more time is given it must be set anew here.
    shownSeconds = static_cast<int>(std::ceil(Gameplay::Current->TimeLeft));
    ShowTime(false);
}

void MatchScore::Update() {
    const float left = Gameplay::Current->TimeLeft;
    if (!IsMatchPlaying()) return;
    // Waits until a whole second has passed: with 60 shown, 59.4 changes nothing, and 59.0 makes
    // it 59. At 0 or below the last text stays.
    if (left <= 0 || left > static_cast<float>(shownSeconds - 1)) return;
    shownSeconds = static_cast<int>(std::ceil(left));
    ShowTime(true);
}

void MatchScore::ShowTime(bool ticks) {
    constexpr int hurry = 60;
    const bool isLate = shownSeconds <= hurry;
    const auto twoDigits = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    // 75 seconds become "01:15".
    const auto text = twoDigits(shownSeconds / 60) + ":" + twoDigits(shownSeconds % 60);
    scoreboardGameplay->SetTimeRemain(text, isLate ? Color{1, 0, 0, 1} : Color{1, 1, 1, 1}, isLate);
    constexpr int last = 10;
    // Setting the clock is silent; only seconds that run down in the last minute make a sound,
    // with another last argument from 10 on.
    if (isLate && ticks)
        SoundManager::PlaySfx(SoundId::countdown_gameplay_over, 1, shownSeconds > last ? 1 : 2);
}

// ---- The scores

void MatchScore::ShowScores(int team1, int team2) {
    const auto mode = AppState::CurrentGameMode;
    const auto scoring = ScoringOf(mode, *RemoteConfigManager::Config);
    const int score1 = scoring.Shown(team1), score2 = scoring.Shown(team2);
    const auto [warning1, warning2] = WarningsOf(GoalOf(mode));
    // Has to come before SetTeamScores, which gets the flags that are set here.
    WarnOnce(isTeamANearWinShown, scoring.most - score1, scoring.margin, warning1);
    WarnOnce(isTeamBNearWinShown, scoring.most - score2, scoring.margin, warning2);
    scoreboardGameplay->SetTeamScores(std::to_string(score1), isTeamANearWinShown, std::to_string(score2),
                                      isTeamBNearWinShown);
}

void MatchScore::WarnOnce(bool& isWarned, int missing, int margin, TextKey warning) {
    // The order matters: the flag is touched only once the margin is reached. With a margin of 5,
    // a team missing 8 stays unmarked, one missing 4 is marked and warned, and one missing 3 after
    // that is passed over.
    if (missing > margin || std::exchange(isWarned, true)) return;
    // The flag is already set here, so the scoreboard marks the team even though no notice
    // appears.
    if (missing <= 0 || !IndicatorController::Instance) return;  // that team has won
    IndicatorController::Instance->ShowNotice(Format(LocalizeSystem::GetText(warning), missing), 3);
}
