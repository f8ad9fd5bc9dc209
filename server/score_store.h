#pragma once

#include "game/data/ranking_records.h"
#include "server/database.h"

/// The first day of the period that a moment belongs to. Weeks begin on Monday.
DateTime StartOf(RankingPeriod period, DateTime moment);
/// And of the one before.
DateTime StartBefore(RankingPeriod period, DateTime moment);

/// What characters have achieved in each period.
class ScoreStore {
public:
    static constexpr int rankedPlaces = 100;

    explicit ScoreStore(Database& database);

    /// Adds to the three periods that the moment belongs to.
    void Add(std::int64_t character, RankCategory category, int score, DateTime moment);

    struct Entry {
        std::int64_t character;
        std::string name;
        int score;
    };
    /// The best first, at most so many as are ranked.
    std::vector<Entry> Best(RankingPeriod period, RankCategory category, DateTime start);

    // A race counts only for those who have entered it.
    void EnterRace(std::int64_t character, DateTime start);
    void AddToRace(std::int64_t character, int score, DateTime start);
    std::vector<Entry> Race(DateTime start);

private:
    std::vector<Entry> List(int period, int category, DateTime start, int most);

    Database& database_;
};
