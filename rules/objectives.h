#pragma once

#include <array>
#include <vector>

#include "engine/data/math.h"
#include "rules/game_modes.h"

struct Respond63;
struct Respond65;

/// The zones that teams fight for, and what it is worth to hold them. A single zone costs its holders one of
/// their tickets each second; who has none left has won. Where there are several with flags, each flag brings
/// points.
class Objectives {
public:
    static constexpr double secondsOfATick = 0.2;

    Objectives(Goal goal, const std::vector<Vec3>& places, const RCD& settings);

    struct Player {
        int team;
        Vec3 position;
    };
    /// What has changed in this tick.
    struct News {
        bool isCapture = false;  // the progress of a zone
        bool isScore = false;
        std::vector<std::size_t> captors;  // of the players, those who have just taken a zone
    };
    News Advance(const std::vector<Player>& players);

    static constexpr int pointsOfACaptor = 50;

    // As clients are told of them.
    Respond63 ZoneState() const;
    Respond65 FlagStates() const;

    int Score(int team) const { return scores_[team - 1]; }
    /// 0 as long as nobody has.
    int Winner() const;
    /// Higher for the team that is ahead.
    int Rank(int team) const { return -std::abs(scoring_.end - Score(team)); }

private:
    struct Rules {
        int zones;
        int full;     // progress of a zone that is taken
        int seconds;  // until then, for one player
        int decay;    // in a tick
        int points;   // each second
    };
    static Rules RulesFor(Goal goal, const RCD& settings);
    std::int16_t Progress(std::size_t zone, int team) const {
        return static_cast<std::int16_t>(zones_[zone].progress[team - 1]);
    }
    struct Zone {
        Vec3 place;
        std::array<int, 2> progress{};
        int owner = 0;
    };
    /// By how many of each team are in it.
    bool Advance(Zone& zone, int team1, int team2) const;
    bool CountScores();

    Rules rules_;
    Scoring scoring_;
    int gain_;  // in a tick
    std::vector<Zone> zones_;
    std::array<int, 2> scores_;
    int ticks_ = 0;
};
