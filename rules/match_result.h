#pragma once

#include "game/data/match_result_records.h"

/// Who has won, and who was the best of each team. The rows are sorted by points.
Respond53 JudgeMatch(std::vector<Shared<Data11>> scores, int team1, int team2);

/// What that is for one player.
GameOverResult OutcomeFor(const Respond53& match, const std::string& player, int team);

constexpr bool IsWon(GameOverResult outcome) {
    return outcome == GameOverResult::Win || outcome == GameOverResult::Win_MVP;
}
