/*
 * Keeps scores in one table, where a row belongs to a period, a category, the period's first day
 * and a character. Add raises the daily, weekly and monthly rows at once, and now and then has
 * Clean cut an old ranking. Races share the table under a period number of their own, with the
 * heat as category: EnterRace adds an undrawn row, DrawHeats gives it a heat, and AddToRace raises
 * its score. Best and Race both read through List, and equal scores are ordered by the time in
 * since.
 */
#include "server/score_store.h"

#include "engine/data/random.h"

// The index of racers and DrawHeats spell this number out in their SQL, so it has to change there
// too.
static constexpr int race = 3;  // beside the periods of the rankings
// Heats are numbered from 0, so -1 can't be one of them. The draw makes a heat for every full 50
// racers, and a heat takes latecomers while it has fewer than 100.
static constexpr int racersOfAHeat = 50, mostOfAHeat = 2 * racersOfAHeat, undrawn = -1;

static std::int64_t Number(DateTime moment) { return (moment - DateTime()).Microseconds(); }

// Year first and with leading zeros, so that comparing the texts in SQL compares the dates.
static std::string KeyOf(DateTime start) { return start.ToString("yyyy-MM-dd"); }

DateTime StartOf(RankingPeriod period, DateTime moment) {
    const auto day = moment.Date();
    // Sunday is day 0. Monday gives (1 + 6) % 7 = 0 days back, Wednesday 2 and Sunday 6.
    if (period == RankingPeriod::WEEKLY) return day - TimeSpan::FromDays((day.DayOfWeek() + 6) % 7);
    if (period == RankingPeriod::MONTHLY) return DateTime(day.Year(), day.Month(), 1);
    return day;
}

int ScoreStore::RankedPlaces(RankingPeriod period) {
    return period == RankingPeriod::DAILY ? 20 : period == RankingPeriod::WEEKLY ? 30 : 50;
}

ScoreStore::ScoreStore(Database& database) : database_(database) {
    database_.Run(
        "CREATE TABLE IF NOT EXISTS scores (period INTEGER NOT NULL, category INTEGER NOT NULL, start TEXT "
        "NOT NULL,"
        " character INTEGER NOT NULL REFERENCES characters ON DELETE CASCADE, score INTEGER NOT NULL,"
        " PRIMARY KEY (period, category, start, character)) WITHOUT ROWID");
    // The statement above has no such column, so a new table gets it here as well. Rows that exist
    // already get 0 and so come first among equal scores.
    const bool knowsSince =
        database_.Ask("SELECT 1 FROM pragma_table_info('scores') WHERE name = 'since'").Next();
    if (!knowsSince) database_.Run("ALTER TABLE scores ADD COLUMN since INTEGER NOT NULL DEFAULT 0");
    database_.Run("DROP INDEX IF EXISTS best_scores");
    // IF NOT EXISTS looks at the name alone, so an index with other columns needs another name to
    // be made.
    database_.Run(
        "CREATE INDEX IF NOT EXISTS best_scores_first ON scores (period, category, start, score DESC, "
        "since)");
    // The primary key begins with the period, which is no help in finding the rows of one
    // character.
    database_.Run("CREATE INDEX IF NOT EXISTS scores_of_character ON scores (character)");
    database_.Run(
        "CREATE INDEX IF NOT EXISTS racers ON scores (start) WHERE period = 3");  // used by this number
}

void ScoreStore::Clean(DateTime now) {
    constexpr double daysKept = 35;
    for (const auto period : {RankingPeriod::DAILY, RankingPeriod::WEEKLY, RankingPeriod::MONTHLY}) {
        const int places = RankedPlaces(period);
        // Finds one ranking that still has more rows than places; one that has been cut no longer
        // matches, so later calls get to the others. A month has at most 31 days, so whatever
        // began more than 35 days ago is over. Races are not among these periods and stay whole.
        auto crowded = database_.Ask(
            "SELECT category, start FROM scores WHERE period = ?1 AND start < ?2"
            " GROUP BY category, start HAVING count(*) > ?3 LIMIT 1",
            {static_cast<int>(period), KeyOf(now - TimeSpan::FromDays(daysKept)), places});
        if (!crowded.Next()) continue;
        // The order has to be that of List and PlaceOf, or other rows would be kept than those
        // that were ranked.
        return database_.Run(
            "DELETE FROM scores WHERE period = ?1 AND category = ?2 AND start = ?3 AND character NOT IN"
            " (SELECT character FROM scores WHERE period = ?1 AND category = ?2 AND start = ?3"
            "  ORDER BY score DESC, since, character LIMIT ?4)",
            {static_cast<int>(period), crowded.Number(0), crowded.Text(1), places});
    }
}

void ScoreStore::Add(std::int64_t character, RankCategory category, int score, DateTime moment) {
    if (score <= 0) return;
    constexpr int scoresBetweenCleanings = 100;
    // Cleans at the first score after the start and then at every hundredth.
    if (scores_++ % scoresBetweenCleanings == 0) Clean(moment);
    for (const auto period : {RankingPeriod::DAILY, RankingPeriod::WEEKLY, RankingPeriod::MONTHLY}) {
        // The primary key makes the second score of a period an update. Since moves with each
        // addition: 300 points at ten and 200 more at eleven are 500 since eleven, behind somebody
        // who has had 500 since half past ten.
        database_.Run(
            "INSERT INTO scores (period, category, start, character, score, since)"
            " VALUES (?1, ?2, ?3, ?4, ?5, ?6)"
            " ON CONFLICT DO UPDATE SET score = score + ?5, since = ?6",
            {static_cast<int>(period), static_cast<int>(category), KeyOf(StartOf(period, moment)), character,
             score, Number(moment)});
    }
}

std::vector<ScoreStore::Entry> ScoreStore::Best(RankingPeriod period, RankCategory category, DateTime start) {
    return List(static_cast<int>(period), static_cast<int>(category), start, RankedPlaces(period));
}

int ScoreStore::ScoreOf(std::int64_t character, RankingPeriod period, RankCategory category, DateTime start) {
    auto rows = database_.Ask(
        "SELECT score FROM scores WHERE period = ?1 AND category = ?2 AND start = ?3 AND character = ?4",
        {static_cast<int>(period), static_cast<int>(category), KeyOf(start), character});
    return rows.Next() ? static_cast<int>(rows.Number(0)) : 0;
}

int ScoreStore::PlaceOf(std::int64_t character, RankingPeriod period, RankCategory category, DateTime start) {
    auto rows = database_.Ask(
        "SELECT character FROM scores WHERE period = ?1 AND category = ?2 AND start = ?3"
        " ORDER BY score DESC, since, character LIMIT ?4",
        {static_cast<int>(period), static_cast<int>(category), KeyOf(start), RankedPlaces(period)});
    for (int place = 1; rows.Next(); ++place) {
        if (rows.Number(0) == character) return place;
    }
    return 0;
}

std::optional<DateTime> ScoreStore::LastStart(std::int64_t character, RankingPeriod period, DateTime before) {
    // The first day of the current period is meant as the limit, and is itself left out.
    auto rows = database_.Ask(
        "SELECT start FROM scores WHERE character = ?1 AND period = ?2 AND start < ?3 ORDER BY start DESC "
        "LIMIT 1",
        {character, static_cast<int>(period), KeyOf(before)});
    return rows.Next() ? DateTime::Parse(rows.Text(0)) : std::nullopt;
}

// The heat stands in place of the category.
void ScoreStore::EnterRace(std::int64_t character, DateTime start, DateTime moment) {
    database_.Run(
        "INSERT INTO scores (period, category, start, character, score, since) VALUES (?1, ?2, ?3, ?4, 0, "
        "?5)",
        {race, undrawn, KeyOf(start), character, Number(moment)});
}

/// Who comes later is drawn among the heats that have room, and among new ones as they fill.
void ScoreStore::DrawHeats(DateTime start) {
    // With 120 racers the last heat is 120 / 50 - 1 = 1, so heats 0 and 1 get 60 each; with fewer
    // than 50 there is still heat 0. The undrawn are numbered in random order and dealt in turn to
    // the heats that have room. The random number added to their places matters when somebody
    // comes alone: he is always row 1, and would otherwise always get the same one of the open
    // heats.
    database_.Run(
        "WITH RECURSIVE"
        " heats(heat, last) AS (SELECT 0, count(*) / ?3 - 1 FROM scores WHERE period = 3 AND start = ?2"
        "  UNION ALL SELECT heat + 1, last FROM heats WHERE heat < last),"
        " open AS (SELECT heat, row_number() OVER () place, count(*) OVER () number FROM heats"
        "  WHERE (SELECT count(*) FROM scores WHERE period = ?1 AND category = heat AND start = ?2) < ?6),"
        " undrawn AS (SELECT character, ?5 + row_number() OVER (ORDER BY random()) place FROM scores"
        "  WHERE period = ?1 AND category = ?4 AND start = ?2)"
        " UPDATE scores SET category = heat FROM undrawn JOIN open ON open.place = undrawn.place % number + 1"
        " WHERE period = ?1 AND category = ?4 AND start = ?2 AND scores.character = undrawn.character",
        {race, KeyOf(start), racersOfAHeat, undrawn, Random::Between(0, 1000), mostOfAHeat});
}

void ScoreStore::AddToRace(std::int64_t character, int score, int target, DateTime start, DateTime moment) {
    if (score <= 0) return;
    // Whoever is at the target is not updated any more, so his since stays the moment he got there
    // and decides between those who finish. With a target of 1000, 900 and 250 more make 1000.
    // Without an entry there is no row to change.
    database_.Run(
        "UPDATE scores SET score = min(score + ?4, ?5), since = ?6"
        " WHERE period = ?1 AND start = ?2 AND character = ?3 AND score < ?5",
        {race, KeyOf(start), character, score, target, Number(moment)});
}

std::vector<ScoreStore::Entry> ScoreStore::Race(std::int64_t character, DateTime start) {
    auto heat =
        database_.Ask("SELECT category FROM scores WHERE period = ?1 AND start = ?2 AND character = ?3",
                      {race, KeyOf(start), character});
    // Empty for a character that has not entered. Before the draw the list shows others who are
    // undrawn too.
    if (!heat.Next()) return {};
    return List(race, static_cast<int>(heat.Number(0)), start, mostOfAHeat);
}

std::vector<ScoreStore::Entry> ScoreStore::List(int period, int category, DateTime start, int most) {
    // The limit is applied inside, so names and profiles are looked up for the listed rows alone.
    // The order is repeated outside because a join need not keep it. A character without a hero of
    // its id in the profile drops out, and the list is then shorter.
    auto rows = database_.Ask(
        "SELECT character, name, score, hero.value ->> 'Class', hero.value ->> 'Look'"
        " FROM (SELECT character, score, since FROM scores WHERE period = ?1 AND category = ?2 AND start = ?3"
        "  ORDER BY score DESC, since, character LIMIT ?4)"
        " JOIN characters ON characters.id = character JOIN profiles USING (account)"
        " JOIN json_each(profile, '$.Heroes') hero ON hero.value ->> 'Id' = character"
        " ORDER BY score DESC, since, character",
        {period, category, KeyOf(start), most});
    std::vector<Entry> best;
    while (rows.Next()) {
        best.push_back({.character = rows.Number(0),
                        .name = rows.Text(1),
                        .score = static_cast<int>(rows.Number(2)),
                        .classId = static_cast<int>(rows.Number(3)),
                        .look = rows.Number(4)});
    }
    return best;
}
