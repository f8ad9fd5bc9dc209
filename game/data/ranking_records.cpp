/*
 * Prepares ranking and race replies for display. The UpdateData methods turn the flat lists of a
 * reply into reward maps keyed down to the place, and copy the schedule into fields of the reply
 * itself. They read only lists that are already filled, so they have to run after the reply was
 * read and before its derived fields are used. Achievements and ranking results share one sort,
 * which also changes the ranks it sorts by.
 */
#include "game/data/ranking_records.h"

#include <tuple>

#include "engine/data/record.h"

// Replies name just their own fields here; EC and EM, which they inherit, are named in the record
// of Respond.
RECORD(Data22, rank, characterID, characterName, score, isLocalPlayerAdded)
RECORD(Data24, rankTop, rankType, lstPlayer, rank)
RECORD(Data25, itemId, itemType, subType, unitType, unit, resource)
RECORD(Data26, rank, rankTop, rankType, lstReward)
RECORD(Data27, maxRank, rankType, timeStart, timeEnd)
RECORD(Data28, rank, characterID, characterName, score, sysAvatarId)
RECORD(Data29, rank, raceType, lstReward)
RECORD(Data30, raceType, pointTarget, dateStart, dateEnd, timeStart, timeEnd, feeJoin)
RECORD(Data31, raceType, playerRaces, playerNameJoined)
RECORD(Request17, T)
RECORD(Respond20, P, R)
RECORD(Respond21, I, G, D, F, A, ST)
RECORD(Request67, rankTop, rankType)
RECORD(Respond87, lstPreviousRank)
RECORD(Respond88, lstData)
RECORD(Respond89, lstData, localPlyer, sysAvatarId, rankType)
RECORD(Respond90, lstConfig, lstConfigRankDetail, outTopDaily, outTopWeekly, outTopMonthly, timeStartDaily,
       timeEndDaily, timeStartWeekly, timeEndWeekly, timeStartMonthly, timeEndMonthly, maxRankDaily,
       maxRankWeekly, maxRankMonthly, rewardsConfig)
RECORD(Request68, raceType)
RECORD(Respond91, lstConfig, lstConfigRaceDetail, currentRaceType, dateStartRace, dateEndRace, timeStart,
       timeEnd, targetPoint, feeJoinRace, rewardsConfig)
RECORD(Respond92, data, rank)
RECORD(Respond93, lstData, rank)
RECORD(Respond94, gold)

namespace {

// Players read the hours of UTC+7.
std::string ShownTime(const std::string& utc) {
    const auto time = TimeSpan::Parse(utc);
    // Text that does not parse gives an empty string, which ShownEnd passes on unchanged.
    return time ? (*time + TimeSpan::FromSeconds(7 * 3600)).ToString("hh:mm") : "";
}

// An end at midnight belongs to the day that closes: 17:00 UTC plus seven hours reads 24:00, not
// 00:00.
std::string ShownEnd(const std::string& utc) {
    const auto shown = ShownTime(utc);
    return shown == "00:00" ? "24:00" : shown;
}

// Joins date and time without the shift to UTC+7. A part that does not parse counts as its default
// value instead of failing.
DateTime Moment(const std::string& date, const std::string& time) {
    return DateTime::Parse(date).value_or(DateTime()) + TimeSpan::Parse(time).value_or(TimeSpan());
}

// Works for both record types because it needs nothing but rank, rankType and rankTop behind a
// pointer, which must not be null.
template <class Achievements>
void Sort(Achievements& achievements) {
    // This must come before the sort, so that places 4 and 17 tie and rankTop decides between
    // them.
    for (const auto& each : achievements) each->rank = std::min(each->rank, 4);
    std::ranges::stable_sort(achievements, {}, [](const auto& each) {
        // The negated period puts monthly (-2) before weekly (-1) and daily (0), so a monthly rank
        // of 4 comes before a daily first place.
        return std::tuple(-static_cast<int>(each->rankType), each->rank, each->rankTop);
    });
}

}  // namespace

void SortAchievements(std::vector<Shared<AchievementRecord>>& achievements) { Sort(achievements); }

// The exact place is gone afterwards: a rank of 57 in lstData reads 4.
void Respond88::SortResultRanking() { Sort(lstData); }

// Gives what UpdateData took from the schedules; a period without a schedule keeps the value it
// had, 0 by default.
int Respond90::MaxRank(RankingPeriod period) const {
    switch (period) {
        case RankingPeriod::DAILY:
            return maxRankDaily;
        case RankingPeriod::WEEKLY:
            return maxRankWeekly;
        case RankingPeriod::MONTHLY:
            return maxRankMonthly;
        default:
            return 0;
    }
}

void Respond90::UpdateData() {
    // Without this, places that the new list no longer has would keep their old rewards on a
    // second call.
    rewardsConfig.clear();
    for (const auto& config : lstConfig) {
        const auto period = static_cast<RankingPeriod>(config->rankType);
        const auto category = static_cast<RankCategory>(config->rankTop);
        // Missing levels of the map are created on the way. If a place is listed twice, the later
        // entry wins.
        rewardsConfig[period][category][config->rank] = config->lstReward;
    }
    for (const auto& schedule : lstConfigRankDetail) {
        // The references select the fields of one period, so all three are filled by the same
        // steps.
        const auto set = [&](int& maxRank, std::string& outTop, std::string& start, std::string& end) {
            maxRank = schedule->maxRank;
            // With 100 ranked places this reads "100+", the text for a player beyond them.
            outTop = std::to_string(schedule->maxRank) + "+";
            start = ShownTime(schedule->timeStart);
            end = ShownEnd(schedule->timeEnd);
        };
        if (schedule->rankType == RankingPeriod::DAILY) {
            set(maxRankDaily, outTopDaily, timeStartDaily, timeEndDaily);
        } else if (schedule->rankType == RankingPeriod::WEEKLY) {
            set(maxRankWeekly, outTopWeekly, timeStartWeekly, timeEndWeekly);
        } else if (schedule->rankType == RankingPeriod::MONTHLY) {
            set(maxRankMonthly, outTopMonthly, timeStartMonthly, timeEndMonthly);
        }
    }
}

void Respond91::UpdateData() {
    rewardsConfig.clear();
    for (const auto& config : lstConfig) rewardsConfig[config->raceType][config->rank] = config->lstReward;
    // Without a race the rewards are still replaced, but the schedule fields keep their earlier
    // values.
    if (lstConfigRaceDetail.empty()) return;
    const auto start = [](const auto& race) { return Moment(race->dateStart, race->timeStart); };
    // The race that starts first is the one shown, and of equal starts the one listed first. The
    // check above guarantees that there is an element to dereference.
    const auto first = *std::ranges::min_element(lstConfigRaceDetail, {}, start);
    timeStart = ShownTime(first->timeStart);
    timeEnd = ShownEnd(first->timeEnd);
    // Unlike the two texts above, these moments stay as sent: a start of 01:00 is shown as 08:00
    // but is kept here as 01:00.
    dateStartRace = start(first);
    dateEndRace = Moment(first->dateEnd, first->timeEnd);
    currentRaceType = first->raceType;
    targetPoint = first->pointTarget;
    feeJoinRace = first->feeJoin;
}
