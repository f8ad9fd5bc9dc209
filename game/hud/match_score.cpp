#include "game/hud/match_score.h"

#include "engine/data/format.h"
#include "engine/data/text.h"
#include "game/core/localize_system.h"
#include "game/core/sound_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/hud_rules.h"
#include "game/hud/indicator_controller.h"
#include "game/match/gameplay_controller.h"
#include "game/startup/game_manager.h"

COMPONENT(MatchScore, scoreboardGameplay)

void MatchScore::OnStarted() {
    TakeScoresOfRoom();
    UpdateMatchTimer();
}

void MatchScore::TakeScoresOfRoom() {
    auto &score1 = GameplayController::TeamScore1, &score2 = GameplayController::TeamScore2;
    score1 = score2 = 0;
    if (const auto scores = Parts(NetworkManager::StartScoreText, '-'); scores.size() == 2) {
        ReadNumber(scores[0], score1);
        ReadNumber(scores[1], score2);
    }
    const auto mode = GameManager::CurrentGameMode;
    if (IsContention(mode)) {
        UpdateTeamScoresScaled(score1, score2);
    } else if (IsOccupy(mode)) {
        UpdateTeamScoresScaledAlt(score1, score2);
    } else if (mode != GameMode::RANDOM) {
        UpdateTeamScores(score1, score2);
    }
}

// ---- The clock

void MatchScore::UpdateMatchTimer() {
    shownSeconds = static_cast<int>(std::ceil(GameplayController::TimeLeft));
    ShowTime(false);
}

void MatchScore::Update() {
    const float left = GameplayController::TimeLeft;
    if (!IsMatchPlaying()) return;
    if (left <= 0 || left > static_cast<float>(shownSeconds - 1)) return;
    shownSeconds = static_cast<int>(std::ceil(left));
    ShowTime(true);
}

void MatchScore::ShowTime(bool ticks) {
    constexpr int hurry = 60;
    const bool isLate = shownSeconds <= hurry;
    const auto twoDigits = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    const auto text = twoDigits(shownSeconds / 60) + ":" + twoDigits(shownSeconds % 60);
    scoreboardGameplay->SetTimeRemain(text, isLate ? Color{1, 0, 0, 1} : Color{1, 1, 1, 1}, isLate);
    if (isLate && ticks) SoundManager::PlaySfx(SoundId::countdown_gameplay_over);
}

// ---- The scores

void MatchScore::UpdateTeamScores(int scoreTeam1, int scoreTeam2) {
    const auto& config = *RemoteConfigManager::Config;
    Show(scoreTeam1, scoreTeam2,
         {config.MTDSM, config.MTDSW, StringKey::Indicator_team_A_win_team_deathmatch,
          StringKey::Indicator_team_B_win_team_deathmatch});
}

// The server counts what a team has lost.
void MatchScore::UpdateTeamScoresScaled(int valueTeam1, int valueTeam2) {
    const auto& config = *RemoteConfigManager::Config;
    const auto scale = [&](int value) {
        return config.MCSM - value * config.MCSM / std::max(config.THCZTW, 1);
    };
    Show(scale(valueTeam1), scale(valueTeam2),
         {config.MCSM, config.MCSW, StringKey::Indicator_team_A_win_contention_mode,
          StringKey::Indicator_team_B_win_contention_mode});
}

void MatchScore::UpdateTeamScoresScaledAlt(int valueTeam1, int valueTeam2) {
    const auto& config = *RemoteConfigManager::Config;
    const auto scale = [&](int value) { return value * config.MOSM / std::max(config.THOZTW, 1); };
    Show(scale(valueTeam1), scale(valueTeam2),
         {config.MOSM, config.MOSW, StringKey::Indicator_team_A_win_occupy_mode,
          StringKey::Indicator_team_B_win_occupy_mode});
}

void MatchScore::Show(int score1, int score2, const Goal& goal) {
    WarnOnce(isTeamANearWinShown, goal.score - score1, goal.margin, goal.warningTeam1);
    WarnOnce(isTeamBNearWinShown, goal.score - score2, goal.margin, goal.warningTeam2);
    scoreboardGameplay->SetTeamScores(std::to_string(score1), isTeamANearWinShown, std::to_string(score2),
                                      isTeamBNearWinShown);
}

void MatchScore::WarnOnce(bool& isWarned, int missing, int margin, StringKey warning) {
    if (missing > margin || std::exchange(isWarned, true)) return;
    if (missing <= 0 || !IndicatorController::Instance) return;  // that team has won
    IndicatorController::Instance->ShowNotice(Format(LocalizeSystem::GetText(warning), missing), 3);
}
