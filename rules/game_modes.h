#pragma once

#include "game/data/rcd.h"

/// What teams fight for.
enum class Goal { None, Kills, Zone, Flags };

/// What a game mode is. Its maps and pictures are in content/tables/game_modes.csv. The tabs of friends'
/// rooms have the order of their modes here.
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

/// Which of the modes for friends it is, from 1 on; 0 for all others.
constexpr int NumberInRooms(GameMode mode) {
    int number = 0;
    for (const auto& rules : gameModes) {
        number += rules.isForFriends;
        if (rules.mode == mode) return rules.isForFriends ? number : 0;
    }
    return 0;
}
constexpr GameMode ModeInRooms(int number) {
    for (const auto& rules : gameModes) {
        if (number > 0 && NumberInRooms(rules.mode) == number) return rules.mode;
    }
    return GameMode::TEAM_DEATH_PRACTICE;
}

/// How a team's score runs, by the settings. Some goals count down.
struct Scoring {
    int start = 0;
    int end = 0;     // whoever comes there has won
    int most = 0;    // what players read then
    int margin = 0;  // so near to it others are warned

    bool IsWon(int score) const { return start > end ? score <= end : score >= end; }
    /// What players read.
    int Shown(int score) const;
    /// "150-150", as rooms have it.
    std::string StartText() const;
};
Scoring ScoringOf(GameMode mode, const RCD& settings);
