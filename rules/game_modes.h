#pragma once

#include "game/data/rcd.h"

/// What teams fight for.
enum class Goal { None, Kills, Zone, Flags };

/// What a game mode is. Its maps and pictures are in content/tables/game_modes.csv.
struct ModeRules {
    GameMode mode;
    Goal goal = Goal::None;
    bool isForFriends = false;  // in the rooms that players open for each other
};
inline constexpr ModeRules gameModes[] = {
    {GameMode::PRACTICE, Goal::Kills},
    {GameMode::TEAM_DEATH, Goal::Kills},
    {GameMode::CONTENTION, Goal::Zone},
    {GameMode::OCCUPY, Goal::Flags},
    {GameMode::RANDOM},  // until the server has chosen
    {GameMode::TEAM_DEATH_PRACTICE, Goal::Kills, true},
    {GameMode::CONTENTION_PRACTICE, Goal::Zone, true},
    {GameMode::OCCUPY_PRACTICE, Goal::Flags, true},
};

constexpr ModeRules RulesOf(GameMode mode) {
    for (const auto& rules : gameModes) {
        if (rules.mode == mode) return rules;
    }
    return {mode};
}
constexpr Goal GoalOf(GameMode mode) { return RulesOf(mode).goal; }
constexpr bool IsForFriends(GameMode mode) { return RulesOf(mode).isForFriends; }

/// How a team's score runs, by the settings. Some goals count down.
struct Scoring {
    int start = 0;
    int end = 0;     // whoever comes there has won
    int most = 0;    // what players read then
    int margin = 0;  // so near to it others are warned

    /// What players read.
    int Shown(int score) const;
    /// "150-150", as rooms have it.
    std::string StartText() const;
};
Scoring ScoringOf(Goal goal, const RCD& settings);
