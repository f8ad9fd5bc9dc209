#include "server/score_store.h"

static constexpr int race = 3;  // beside the periods of the rankings
static constexpr int mostRacers = 1000;

static std::string KeyOf(DateTime start) { return start.ToString("yyyy-MM-dd"); }

DateTime StartOf(RankingPeriod period, DateTime moment) {
    const auto day = moment.Date();
    if (period == RankingPeriod::WEEKLY) return day - TimeSpan::FromDays((day.DayOfWeek() + 6) % 7);
    if (period == RankingPeriod::MONTHLY) return DateTime(day.Year(), day.Month(), 1);
    return day;
}

DateTime StartBefore(RankingPeriod period, DateTime moment) {
    return StartOf(period, StartOf(period, moment) - TimeSpan::FromSeconds(1));
}

ScoreStore::ScoreStore(Database& database) : database_(database) {
    database_.Run(
        "CREATE TABLE IF NOT EXISTS scores (period INTEGER NOT NULL, category INTEGER NOT NULL, start TEXT "
        "NOT NULL,"
        " character INTEGER NOT NULL REFERENCES characters ON DELETE CASCADE, score INTEGER NOT NULL,"
        " PRIMARY KEY (period, category, start, character)) WITHOUT ROWID");
    database_.Run("CREATE INDEX IF NOT EXISTS best_scores ON scores (period, category, start, score DESC)");
    database_.Run("CREATE INDEX IF NOT EXISTS scores_of_character ON scores (character)");
}

void ScoreStore::Add(std::int64_t character, RankCategory category, int score, DateTime moment) {
    if (score <= 0) return;
    for (const auto period : {RankingPeriod::DAILY, RankingPeriod::WEEKLY, RankingPeriod::MONTHLY}) {
        database_.Run(
            "INSERT INTO scores (period, category, start, character, score) VALUES (?1, ?2, ?3, ?4, ?5)"
            " ON CONFLICT DO UPDATE SET score = score + ?5",
            {static_cast<int>(period), static_cast<int>(category), KeyOf(StartOf(period, moment)), character,
             score});
    }
}

std::vector<ScoreStore::Entry> ScoreStore::Best(RankingPeriod period, RankCategory category, DateTime start) {
    return List(static_cast<int>(period), static_cast<int>(category), start, rankedPlaces);
}

void ScoreStore::EnterRace(std::int64_t character, DateTime start) {
    database_.Run("INSERT INTO scores (period, category, start, character, score) VALUES (?1, 0, ?2, ?3, 0)",
                  {race, KeyOf(start), character});
}

void ScoreStore::AddToRace(std::int64_t character, int score, DateTime start) {
    database_.Run(
        "UPDATE scores SET score = score + ?4 WHERE period = ?1 AND category = 0 AND start = ?2 AND "
        "character = ?3",
        {race, KeyOf(start), character, score});
}

std::vector<ScoreStore::Entry> ScoreStore::Race(DateTime start) { return List(race, 0, start, mostRacers); }

std::vector<ScoreStore::Entry> ScoreStore::List(int period, int category, DateTime start, int most) {
    auto rows = database_.Ask(
        "SELECT character, name, score FROM scores JOIN characters ON id = character"
        " WHERE period = ?1 AND category = ?2 AND start = ?3 ORDER BY score DESC, character LIMIT ?4",
        {period, category, KeyOf(start), most});
    std::vector<Entry> best;
    while (rows.Next()) best.push_back({rows.Number(0), rows.Text(1), static_cast<int>(rows.Number(2))});
    return best;
}
