/*
 * Runs a race for each week, from the entry fee to the mailed prize. JoinRace takes the fee and
 * enters the character, AddToRace adds the points of matches, TellStandings shows the running
 * race, and once the week is over TellResult shows the outcome and PayRaces pays it. The start of
 * the week from RaceAt identifies a race both in Account::Races and in the score store, so the two
 * must be given the same value. The store holds the points, the account what was joined and paid.
 */
#include "server/race.h"

#include "engine/data/record.h"
#include "engine/data/table.h"
#include "game/data/ranking_records.h"
#include "server/game_server.h"
#include "server/goods.h"

// A row holds from its Place down to the Place of the next row.
struct RaceReward {
    int Place = 0;
    int Gold = 0;
    int Gems = 0;
};
RECORD(RaceReward, Place, Gold, Gems)

DateTime RaceAt(DateTime moment) { return StartOf(RankingPeriod::WEEKLY, moment); }

namespace {

constexpr int fee = 500, target = 20'000;

// The first day of the week is left for joining: a race of Monday the 3rd begins on Tuesday the
// 4th at midnight.
DateTime BeginningOf(DateTime race) { return race + TimeSpan::FromDays(1); }

// Read once, at the first call. The rows must be in rising order of Place, because PayRaces takes
// the last one that fits.
const std::vector<Shared<RaceReward>>& Rewards() {
    static const auto rewards = ReadTable<RaceReward>("server/race_rewards.csv");
    return rewards;
}

RaceConfigReply TellRace(const Visit& visit) {
    // For the week of Monday the 3rd the client is told the 4th as the first day and Sunday the
    // 9th as the last.
    const auto start = RaceAt(visit.server.Now());
    const auto day = [](DateTime date) { return date.ToString("yyyy-MM-dd"); };
    RaceConfigReply reply;
    reply.lstConfigRaceDetail = {Share(RaceRecord{.raceType = RaceType::SCORE,
                                                  .pointTarget = target,
                                                  .dateStart = day(BeginningOf(start)),
                                                  .dateEnd = day(start + TimeSpan::FromDays(6)),
                                                  .timeStart = "00:00",
                                                  .timeEnd = "23:59:59",
                                                  .feeJoin = fee})};
    for (const auto& reward : Rewards()) {
        const auto band = reply.lstConfig.emplace_back(Share<RacePrizesRecord>());
        band->rank = reward->Place;
        band->raceType = RaceType::SCORE;
        band->lstReward = PrizeLines(Money(reward->Gold, reward->Gems));
    }
    return reply;
}

/// As the racer of this account sees it; empty when his character is gone.
std::vector<Shared<RacerRecord>> Board(const Visit& visit, const RaceEntry& entry) {
    std::vector<Shared<RacerRecord>> board;
    const auto* racer = visit.account.Find(entry.Character);
    if (!racer) return board;
    // The heats are drawn when somebody first looks after the beginning, and before the board is
    // read from them.
    if (visit.server.Now() >= BeginningOf(entry.Start)) visit.server.scores.DrawHeats(entry.Start);
    for (const auto& each : visit.server.scores.Race(racer->Id, entry.Start)) {
        // The rank is the position in the store's order, so equal scores still get different
        // ranks.
        board.push_back(Share(RacerRecord{.rank = static_cast<int>(board.size()) + 1,
                                          .characterID = each.classId,
                                          .characterName = each.name,
                                          .score = each.score,
                                          .sysAvatarId = each.look}));
    }
    return board;
}

/// Of this week; none when the account has not joined.
const RaceEntry* OwnEntry(const Visit& visit) {
    // The pointer goes into Races and is lost once JoinRace adds or removes an entry.
    const auto& races = visit.account.Races;
    const auto entry = std::ranges::find(races, RaceAt(visit.server.Now()), &RaceEntry::Start);
    return entry == races.end() ? nullptr : &*entry;
}

RaceStandingsReply TellStandings(const Visit& visit, const RaceStandingsRequest&) {
    RaceStandingsReply reply;
    if (const auto* entry = OwnEntry(visit)) reply.lstData = Board(visit, *entry);
    return reply;
}

/// It is over and not yet paid.
bool IsDue(const Visit& visit, const RaceEntry& entry) {
    return entry.Start < RaceAt(visit.server.Now()) && !entry.IsPaid;
}

struct Finish {
    std::vector<Shared<RacerRecord>> board;
    int place = 0;
};

/// Whoever has won no point has no place. Empty when that is the racer of this account.
Finish FinishOf(const Visit& visit, const RaceEntry& entry) {
    Finish finish{Board(visit, entry)};
    // The ranks were given before this, so those who remain keep theirs.
    std::erase_if(finish.board, [](const auto& racer) { return racer->score == 0; });
    for (const auto& racer : finish.board) {
        // Compares names, because the entry keeps the name of its character and not the id.
        if (racer->characterName == entry.Character) finish.place = racer->rank;
    }
    // A place of 0 tells callers that there is nothing to show or to pay.
    return finish.place == 0 ? Finish() : finish;
}

RaceResultReply TellResult(const Visit& visit) {
    RaceResultReply reply;
    reply.data->raceType = RaceType::SCORE;
    for (const auto& entry : visit.account.Races) {  // the last one is shown
        if (!IsDue(visit, entry)) continue;
        auto finish = FinishOf(visit, entry);
        if (finish.place == 0) continue;
        // A later race overwrites an earlier one here, while PayRaces pays for each that is due.
        reply.data->playerRaces = std::move(finish.board);
        reply.rank = finish.place;
    }
    if (const auto* entry = OwnEntry(visit)) reply.data->playerNameJoined = entry->Character;
    return reply;
}

/// Also the races before, whose result he has not seen.
Respond PayRaces(Visit& visit) {
    for (auto& entry : visit.account.Races) {
        if (!IsDue(visit, entry)) continue;
        const int place = FinishOf(visit, entry).place;
        const RaceReward* reward = nullptr;
        for (const auto& each : Rewards()) {
            // No break, since the last fitting row wins: with rows for places 1, 2 and 4, place 3
            // gets the row of 2.
            if (each->Place <= place) reward = each.get();
        }
        if (reward) SendMail(visit, "Mail_title_4", "Mail_content_4", Money(reward->Gold, reward->Gems));
        // Also set when there was no prize, so that the race is not looked at again.
        entry.IsPaid = true;
    }
    return {};
}

JoinRaceReply JoinRace(Visit& visit) {
    constexpr std::size_t keptRaces = 4;
    auto& races = visit.account.Races;
    auto& character = visit.PlayedCharacter();
    const auto start = RaceAt(visit.server.Now());
    // Comes before the fee is taken, so asking twice in a week costs nothing more.
    if (OwnEntry(visit)) throw Refusal(Reason::JoinedAlready);
    PayGold(character, fee);
    visit.server.scores.EnterRace(character.Id, start, visit.server.Now());
    races.push_back({.Start = start, .Character = character.Name});
    // Entries are added as the weeks pass, so the oldest is in front; a fifth one pushes it out.
    if (races.size() > keptRaces) races.erase(races.begin());
    JoinRaceReply reply;
    reply.gold = character.Gold;
    return reply;
}

}  // namespace

void AddToRace(const Visit& visit, std::int64_t character, int points) {
    // One moment serves both values, so they cannot fall into different weeks at midnight. On the
    // first day of the week points are not counted.
    const auto now = visit.server.Now(), race = RaceAt(now);
    if (now >= BeginningOf(race)) visit.server.scores.AddToRace(character, points, target, race, now);
}

void AddRaceRequests(RequestTable& requests) {
    requests.Add(NetworkKey::RaceConfig, TellRace);
    requests.Add(NetworkKey::RaceResult, TellResult);
    requests.Add(NetworkKey::RaceResultSeen, PayRaces);
    requests.Add(NetworkKey::RaceStandings, TellStandings);
    requests.Add(NetworkKey::JoinRace, JoinRace);
}
