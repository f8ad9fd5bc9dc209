/*
 * Ranks the players of a match, names the best of each side, and reads from that the outcome for
 * one player. JudgeMatch has to run first, since OutcomeFor relies on its W, MW and ML.
 */
#include "rules/match_result.h"

/// The first row of a team; empty when it has none.
static std::string BestOf(const MatchResultNews& result, int team) {
    // The first match is the best one only because the rows are sorted before.
    const auto best = std::ranges::find(result.LP, team, [](const auto& score) { return score->TI; });
    return best == result.LP.end() ? "" : (*best)->N;
}

MatchResultNews JudgeMatch(std::vector<Shared<ScoreRecord>> scores, int team1, int team2) {
    MatchResultNews result;
    result.LP = std::move(scores);
    // Stable, so players with equal points keep the order they came in.
    std::ranges::stable_sort(result.LP, std::greater(), [](const auto& score) { return score->MP; });
    if (team1 == team2) {
        result.W = MatchWinner::Draw;
        // In a draw the two top rows count whatever their teams; with fewer than two, both names
        // stay empty.
        if (result.LP.size() < 2) return result;
        result.MW = result.LP[0]->N;
        result.ML = result.LP[1]->N;
        return result;
    }
    const int winner = team1 > team2 ? 1 : 2;
    result.W = static_cast<MatchWinner>(winner);
    result.MW = BestOf(result, winner);
    // 3 - winner is the other team: 2 for 1, and 1 for 2.
    result.ML = BestOf(result, 3 - winner);
    return result;
}

GameOverResult OutcomeFor(const MatchResultNews& match, const std::string& player, int team) {
    const bool isDraw = match.W == MatchWinner::Draw;
    if (player == match.MW) return isDraw ? GameOverResult::Draw_MVP : GameOverResult::Win_MVP;
    if (player == match.ML) return isDraw ? GameOverResult::Draw_SVP : GameOverResult::Lose_SVP;
    if (isDraw) return GameOverResult::Draw;
    return team == static_cast<int>(match.W) ? GameOverResult::Win : GameOverResult::Lose;
}
