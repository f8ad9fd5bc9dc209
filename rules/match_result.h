#pragma once

#include "game/data/match_result_records.h"

/// Who has won, and who was the best of each team. The rows are sorted by points.
MatchResultNews JudgeMatch(std::vector<Shared<ScoreRecord>> scores, int team1, int team2);

/// What that is for one player.
GameOverResult OutcomeFor(const MatchResultNews& match, const std::string& player, int team);

constexpr bool IsWon(GameOverResult outcome) {
    return outcome == GameOverResult::Win || outcome == GameOverResult::Win_MVP;
}
