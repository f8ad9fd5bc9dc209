#include "server/race.h"

#include "engine/data/record.h"
#include "engine/data/table.h"
#include "game/data/network_key.h"
#include "server/game_server.h"
#include "server/goods.h"

struct RaceReward {
    int Place = 0;
    int Gold = 0;
    int Gems = 0;
};
RECORD(RaceReward, Place, Gold, Gems)

DateTime RaceAt(DateTime moment) { return StartOf(RankingPeriod::WEEKLY, moment); }

namespace {

constexpr int fee = 500, target = 20'000;
constexpr std::size_t picturedRacers = 10;

const std::vector<Shared<RaceReward>>& Rewards() {
    static const auto rewards = ReadTable<RaceReward>("server/race_rewards.csv");
    return rewards;
}

Respond91 TellRace(const Visit& visit) {
    const auto start = RaceAt(visit.server.Now());
    const auto day = [](DateTime date) { return date.ToString("yyyy-MM-dd"); };
    Respond91 reply;
    reply.lstConfigRaceDetail = {Share(Data30{.raceType = RaceType::SCORE,
                                              .pointTarget = target,
                                              .dateStart = day(start),
                                              .dateEnd = day(start + TimeSpan::FromDays(6)),
                                              .timeStart = "00:00",
                                              .timeEnd = "23:59",
                                              .feeJoin = fee})};
    for (const auto& reward : Rewards()) {
        const auto band = reply.lstConfig.emplace_back(Share<Data29>());
        band->rank = reward->Place;
        band->raceType = RaceType::SCORE;
        band->lstReward = PrizeLines(Money(reward->Gold, reward->Gems));
    }
    return reply;
}

std::vector<Shared<Data28>> Board(const Visit& visit, DateTime start) {
    std::vector<Shared<Data28>> board;
    for (const auto& entry : visit.server.scores.Race(start)) {
        const auto racer = board.emplace_back(
            Share(Data28{.characterID = entry.character, .characterName = entry.name, .score = entry.score}));
        racer->rank = static_cast<int>(board.size());
        if (board.size() <= picturedRacers)
            racer->sysAvatarId = visit.server.accounts.LookOf(entry.character);
    }
    return board;
}

Respond93 TellStandings(const Visit& visit, const Request68&) {
    Respond93 reply;
    reply.lstData = Board(visit, RaceAt(visit.server.Now()));
    return reply;
}

/// The last race that is over and not yet paid; none when there is none.
const RaceEntry* LastRace(const Visit& visit) {
    const auto now = RaceAt(visit.server.Now());
    const RaceEntry* last = nullptr;
    for (const auto& entry : visit.account.Races) {
        if (entry.Start < now && !entry.IsPaid) last = &entry;
    }
    return last;
}

Respond92 TellResult(const Visit& visit) {
    Respond92 reply;
    reply.data->raceType = RaceType::SCORE;
    if (const auto* last = LastRace(visit)) reply.data->playerRaces = Board(visit, last->Start);
    for (const auto& entry : visit.account.Races) {
        if (entry.Start == RaceAt(visit.server.Now())) reply.data->playerNameJoined = entry.Character;
    }
    return reply;
}

Respond PayRace(Visit& visit) {
    const auto* last = LastRace(visit);
    if (!last) return {};
    for (const auto& racer : Board(visit, last->Start)) {
        if (racer->characterName != last->Character) continue;
        const RaceReward* reward = nullptr;
        for (const auto& each : Rewards()) {
            if (each->Place <= racer->rank) reward = each.get();
        }
        SendMail(visit, "Mail_title_4", "Mail_content_4", Money(reward->Gold, reward->Gems));
    }
    for (auto& entry : visit.account.Races) {
        if (entry.Start <= last->Start) entry.IsPaid = true;
    }
    return {};
}

Respond94 JoinRace(Visit& visit) {
    constexpr std::size_t keptRaces = 4;
    auto& races = visit.account.Races;
    auto& character = visit.PlayedCharacter();
    const auto start = RaceAt(visit.server.Now());
    if (std::ranges::find(races, start, &RaceEntry::Start) != races.end())
        throw Refusal(Reason::JoinedAlready);
    PayGold(character, fee);
    visit.server.scores.EnterRace(character.Id, start);
    races.push_back({.Start = start, .Character = character.Name});
    if (races.size() > keptRaces) races.erase(races.begin());
    Respond94 reply;
    reply.gold = character.Gold;
    return reply;
}

}  // namespace

void AddRaceRequests(RequestTable& requests) {
    requests.Add(NetworkKey::RaceConfig, TellRace);
    requests.Add(NetworkKey::RaceResult, TellResult);
    requests.Add(NetworkKey::RaceResultSeen, PayRace);
    requests.Add(NetworkKey::RaceStandings, TellStandings);
    requests.Add(NetworkKey::JoinRace, JoinRace);
}
