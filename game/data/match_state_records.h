#pragma once

#include "game/data/match_records.h"
#include "game/data/skill_records.h"

/// One who plays in a match that goes on.
struct FighterState {
    std::string Name;
    std::int16_t Kills = 0, Deaths = 0, Assists = 0;
    int Points = 0;
    std::int16_t Health = 0;   // 0: he is dead
    bool IsProtected = false;  // he has just come
};

/// How a match stands, for a device that was not there, or whose connection was lost. What it is told next
/// goes on from here.
struct MatchStateReply : Respond {
    std::vector<FighterState> Fighters;
    int Score1 = 0, Score2 = 0;  // of the teams
    std::vector<MachineHealPlacedNews> Machines;
    std::vector<SnarePlacedNews> Snares;
    ContentionCaptureNews Zone;
    int ZoneOwner = 0;  // the team that holds it; 0: none
    OccupyFlagsNews Flags;
};

/// All enemies have given no sign for long, or one of them is there again.
struct EnemiesGoneNews : Respond {
    float Victory = 0;  // second of the match in which it is won if nobody comes back; 0: somebody has
};

namespace NetworkKey {
inline constexpr MessageKey<void, MatchStateReply> MatchState{134};
inline constexpr MessageKey<void, EnemiesGoneNews> EnemiesGone{187};
}  // namespace NetworkKey
