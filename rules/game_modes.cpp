/*
 * Picks the scoring of a mode from the settings and turns scores into what players read.
 */
#include "rules/game_modes.h"

#include "engine/data/text.h"

Scoring ScoringOf(GameMode mode, const RCD& settings) {
    switch (GoalOf(mode)) {
        case Goal::Zone:
            return {.start = settings.THCZTW, .end = 0, .most = settings.MCSM, .margin = settings.MCSW};
        case Goal::Flags:
            return {.start = 0, .end = settings.THOZTW, .most = settings.MOSM, .margin = settings.MOSW};
        default:
            return {.start = 0, .end = settings.MTDSM, .most = settings.MTDSM, .margin = settings.MTDSW};
    }
}

int Scoring::Shown(int score) const {
    // Counting down from 150 with most 100, a score of 30 has share 20 and shows 80. The 1
    // prevents division by zero.
    const int share = score * most / std::max({start, end, 1});
    return start > end ? most - share : share;
}

std::string Scoring::StartText() const {
    const auto score = std::to_string(start);
    return Join(score, "-", score);
}
