// The best players of the day, the week and the month.

#include "engine/data/record.h"
#include "engine/data/table.h"
#include "game/data/ranking_records.h"
#include "server/game_server.h"
#include "server/goods.h"
#include "server/replies.h"

// A row holds for its Period from its Place down to the next row of that period, and for all
// categories alike.
struct RankingReward {
    RankingPeriod Period = {};
    int Place = 0;
    int Gold = 0;
    int Gems = 0;
};
RECORD(RankingReward, Period, Place, Gold, Gems)

namespace {

constexpr auto periods = {RankingPeriod::DAILY, RankingPeriod::WEEKLY, RankingPeriod::MONTHLY};
constexpr auto categories = {RankCategory::WINNER, RankCategory::SCORE, RankCategory::MVP,
                             RankCategory::KILL};

// Read once, at the first call. Within a period the rows must be in rising order of Place, since
// PayResults takes the last one that fits.
const std::vector<Shared<RankingReward>>& Rewards() {
    static const auto rewards = ReadTable<RankingReward>("server/ranking_rewards.csv");
    return rewards;
}

RankingConfigReply TellRankings(const Visit&) {
    RankingConfigReply reply;
    for (const auto& reward : Rewards()) {
        // The rewards do not depend on the category, but the client gets a band for each, so every
        // row is sent four times.
        for (const auto category : categories) {
            const auto band = reply.lstConfig.emplace_back(Share<RankingPrizesRecord>());
            band->rank = reward->Place;
            band->rankTop = static_cast<int>(category);
            band->rankType = static_cast<int>(reward->Period);
            band->lstReward = PrizeLines(Money(reward->Gold, reward->Gems));
        }
    }
    for (const auto period : periods) {
        reply.lstConfigRankDetail.push_back(
            Share(RankingTimesRecord{.maxRank = ScoreStore::RankedPlaces(period),
                                     .rankType = period,
                                     .timeStart = "00:00",
                                     .timeEnd = "23:59"}));
    }
    return reply;
}

// Numbers the entries from 1 in the order given, so they must come best first. Equal scores get
// different places.
std::vector<Shared<RankingPlaceRecord>> PlacesOf(const std::vector<ScoreStore::Entry>& best) {
    std::vector<Shared<RankingPlaceRecord>> places;
    for (const auto& entry : best) {
        places.push_back(Share(RankingPlaceRecord{.rank = static_cast<int>(places.size()) + 1,
                                                  .characterID = entry.classId,
                                                  .characterName = entry.name,
                                                  .score = entry.score}));
    }
    return places;
}

/// Who has no place stands first with place 0.
RankingListReply ListBest(const Visit& visit, const RankingListRequest& request) {
    const auto& character = visit.PlayedCharacter();
    auto& server = visit.server;
    // The start names the period to the store, and the list and the player's own score must both
    // be asked with the same one.
    const auto start = StartOf(request.rankType, server.Now());
    const auto best = server.scores.Best(request.rankType, request.rankTop, start);
    RankingListReply reply;
    reply.lstData = PlacesOf(best);
    reply.rankType = request.rankType;
    if (const auto* look = character.WornAvatar()) reply.sysAvatarId = look->Kind;  // nobody else is there
    // Replaces the player's own look by that of the leader as soon as there is one.
    if (!best.empty()) reply.sysAvatarId = best[0].look;
    if (std::ranges::find(best, character.Id, &ScoreStore::Entry::character) == best.end()) {
        const int score = server.scores.ScoreOf(character.Id, request.rankType, request.rankTop, start);
        // The rank is not set and so keeps its default. The list is then one longer than the
        // ranking, and the first place comes second in it.
        reply.lstData.insert(reply.lstData.begin(), Share(RankingPlaceRecord{.characterID = character.Class,
                                                                             .characterName = character.Name,
                                                                             .score = score}));
    }
    return reply;
}

// A place in one ranking. The start is kept because the same period and category can occur several
// times among unpaid results.
struct Result {
    RankingPeriod period;
    RankCategory category;
    DateTime start;
    int place;
};

/// The rankings of a period in which the character has a place.
void AddResults(std::vector<Result>& results, GameServer& server, const Character& character,
                RankingPeriod period, DateTime start) {
    for (const auto category : categories) {
        // A place of 0 means none, so a period adds between zero and four results.
        const int place = server.scores.PlaceOf(character.Id, period, category, start);
        if (place > 0) results.push_back({period, category, start, place});
    }
}

/// Of the last day, week and month that he has played in.
std::vector<Result> LastResults(GameServer& server, const Character& character) {
    std::vector<Result> results;
    for (const auto period : periods) {
        // Relies on LastStart looking before the given moment, so that the period still running is
        // left out. The periods are independent: the last day played may lie outside the last
        // month found.
        const auto start = server.scores.LastStart(character.Id, period, StartOf(period, server.Now()));
        if (start) AddResults(results, server, character, period, *start);
    }
    return results;
}

/// Whoever comes back late, or plays on before he has seen them, still finds his rewards.
std::vector<Result> UnpaidResults(const Visit& visit) {
    // Limits how far back the search goes: seven played periods of each sort, which with three
    // sorts and four categories makes at most 84 results.
    constexpr int mostOfAPeriod = 7;
    const auto& character = visit.PlayedCharacter();
    std::vector<Result> results;
    for (const auto period : periods) {
        const auto paid = character.PaidRankings.find(period);
        auto before = StartOf(period, visit.server.Now());
        for (int i = 0; i < mostOfAPeriod; ++i) {
            const auto start = visit.server.scores.LastStart(character.Id, period, before);
            // PaidRankings keeps the latest start that was paid, and whatever is older counts as
            // paid too. If the 3rd is paid and he played on the 5th and the 8th, then on the 10th
            // this collects the 8th, then the 5th, and stops at the 3rd.
            if (!start || (paid != character.PaidRankings.end() && *start <= paid->second)) break;
            AddResults(results, visit.server, character, period, *start);
            // Moves the search back; without it each round would find the same period again.
            before = *start;
        }
    }
    return results;
}

std::vector<Shared<AchievementRecord>> Achievements(const std::vector<Result>& results) {
    std::vector<Shared<AchievementRecord>> places;
    for (const auto& result : results) {
        places.push_back(Share(
            AchievementRecord{.rank = result.place, .rankTop = result.category, .rankType = result.period}));
    }
    return places;
}

/// The client asks for rewards only if there are places here. Some may be unpaid though he has played without
/// success since.
PreviousRanksReply TellPreviousRanks(const Visit& visit) {
    // These may have been paid already. The unpaid ones are looked up only when there are none of
    // these.
    auto results = LastResults(visit.server, visit.PlayedCharacter());
    if (results.empty()) results = UnpaidResults(visit);
    return {.lstPreviousRank = Achievements(results)};
}

// Shows the results without marking them. PayResults works out the same list again when the client
// reports that they were seen, so both must go on using UnpaidResults.
RankingResultReply TellResults(const Visit& visit) {
    RankingResultReply reply;
    for (const auto& result : UnpaidResults(visit)) {
        const auto data = reply.lstData.emplace_back(Share<RankingResultRecord>());
        data->rankTop = result.category;
        data->rankType = result.period;
        data->lstPlayer = PlacesOf(visit.server.scores.Best(result.period, result.category, result.start));
        data->rank = result.place;
    }
    return reply;
}

/// The best of a day reads what he was best at.
std::string LetterFor(const Result& result) {
    const bool isBestOfDay = result.period == RankingPeriod::DAILY && result.place == 1;
    // The number of the category is part of the text's name: a category of value 2 gives
    // Mail_content_17. Renumbering RankCategory would therefore send the wrong letters. Any other
    // place gets Mail_content_5.
    return Join("Mail_content_", std::to_string(isBestOfDay ? 15 + static_cast<int>(result.category) : 5));
}

Respond PayResults(Visit& visit) {
    auto& character = visit.PlayedCharacter();
    // The list is complete before the loop begins, so moving the paid mark inside it does not
    // change what is paid.
    for (const auto& result : UnpaidResults(visit)) {
        const RankingReward* reward = nullptr;
        for (const auto& each : Rewards()) {
            // The last fitting row wins: with rows for places 1, 2 and 4 of a period, place 3 gets
            // the row of 2. When none fits there is no letter, but the result is still marked.
            if (each->Period == result.period && each->Place <= result.place) reward = each.get();
        }
        if (reward) SendMail(visit, "Mail_title_5", LetterFor(result), Money(reward->Gold, reward->Gems));
        auto& paid = character.PaidRankings[result.period];
        // The results come newest first, so a plain assignment would move the mark back to the
        // oldest one, and the newer ones would be paid again next time.
        paid = std::max(paid, result.start);
    }
    return {};
}

}  // namespace

// Includes places whose rewards were paid long ago, and works for a character who is not the one
// played in a visit.
std::vector<Shared<AchievementRecord>> FormerPlaces(GameServer& server, const Character& character) {
    return Achievements(LastResults(server, character));
}

void AddRankingRequests(RequestTable& requests) {
    requests.Add(NetworkKey::RankingConfig, TellRankings);
    requests.Add(NetworkKey::PreviousRanks, TellPreviousRanks);
    requests.Add(NetworkKey::RankingResult, TellResults);
    requests.Add(NetworkKey::RankingResultSeen, PayResults);
    requests.Add(NetworkKey::RankingList, ListBest);
}
