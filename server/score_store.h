#pragma once

#include "game/data/protocol_enumerations.h"
#include "server/database.h"

/// The first day of the period that a moment belongs to. Weeks begin on Monday.
DateTime StartOf(RankingPeriod period, DateTime moment);

/// What characters have achieved in each period. Of equal scores the one that was reached first is the
/// better.
class ScoreStore {
public:
    static int RankedPlaces(RankingPeriod period);

    explicit ScoreStore(Database& database);

    /// Adds to the three periods that the moment belongs to.
    void Add(std::int64_t character, RankCategory category, int score, DateTime moment);

    struct Entry {
        std::int64_t character;
        std::string name;
        int score;
        int classId;
        std::int64_t look;  // the avatar it wears
    };
    /// The best first, at most so many as are ranked.
    std::vector<Entry> Best(RankingPeriod period, RankCategory category, DateTime start);
    int ScoreOf(std::int64_t character, RankingPeriod period, RankCategory category, DateTime start);
    /// Among the best; 0 when the character is none of them.
    int PlaceOf(std::int64_t character, RankingPeriod period, RankCategory category, DateTime start);
    /// Of the last period before this one in which the character has a score; none when there is none.
    std::optional<DateTime> LastStart(std::int64_t character, RankingPeriod period, DateTime before);

    // A race counts only for those who have entered it, up to its target. It is sailed in heats of a few
    // dozen, so that everybody is on a board that can be overlooked. They are drawn when it begins, or
    // friends could make up one of their own.
    void EnterRace(std::int64_t character, DateTime start, DateTime moment);
    void DrawHeats(DateTime start);
    void AddToRace(std::int64_t character, int score, int target, DateTime start, DateTime moment);
    /// The heat of this character.
    std::vector<Entry> Race(std::int64_t character, DateTime start);

private:
    std::vector<Entry> List(int period, int category, DateTime start, int most);
    /// Leaves only the ranked places of a ranking that is long over. One at a time, for everybody waits.
    void Clean(DateTime now);

    int scores_ = 0;
    Database& database_;
};
