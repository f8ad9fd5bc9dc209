#pragma once

#include <array>
#include <vector>

#include "game/data/match_records.h"
#include "rules/game_modes.h"

using ScoreRecord = struct Data11;

/// The zones that teams fight for, and what it is worth to hold them. A single zone costs its holders one of
/// their tickets each second; who has none left has won. Where there are several with flags, each flag brings
/// points.
class Objectives {
public:
    static constexpr double secondsOfATick = 0.2;

    Objectives(GameMode mode, const std::vector<Vec3>& places, const RCD& settings);

    struct Player {
        int team;
        Vec3 position;
        Shared<ScoreRecord> score;
    };
    /// What has changed in this tick.
    struct News {
        bool isCapture = false;  // the progress of a zone
        bool isScore = false;
        std::vector<std::string> captors;  // "name/points" of those who have just taken a zone
    };
    /// Captors get their points.
    News Advance(const std::vector<Player>& players);

    /// What clients must hear of it: `tell` gets the key and the record of each message.
    void Tell(const News& news, const auto& tell) const {
        const auto score = [this](int team) { return static_cast<std::int16_t>(Score(team)); };
        if (goal_ == Goal::Zone) {
            if (news.isCapture) tell(NetworkKey::ContentionCapture, ZoneState());
            if (news.isScore || !news.captors.empty())
                tell(NetworkKey::ContentionScore,
                     ContentionScoreNews{.TH1 = score(1), .TH2 = score(2), .N = news.captors});
        } else {
            if (news.isCapture) tell(NetworkKey::OccupyFlags, FlagStates());
            if (news.isScore)
                tell(NetworkKey::OccupyScore, OccupyScoreNews{.PO1 = score(1), .PO2 = score(2)});
            if (!news.captors.empty()) tell(NetworkKey::OccupyScorers, OccupyScorersNews{.N = news.captors});
        }
    }
    /// How far the zones are taken: the single one, or all.
    ContentionCaptureNews ZoneState() const;
    OccupyFlagsNews FlagStates() const;
    /// The team that holds the single one; 0: none.
    int ZoneOwner() const { return zones_.at(0).owner; }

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
    int HolderOf(const Zone& zone) const;
    bool CountScores();

    Goal goal_;
    Rules rules_;
    Scoring scoring_;
    int gain_;  // in a tick
    std::vector<Zone> zones_;
    std::array<int, 2> scores_;
    int ticks_ = 0;
};
