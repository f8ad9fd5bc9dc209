#pragma once

#include "game/data/data2.h"
#include "game/data/message_key.h"
#include "game/data/respond.h"

/// A place in a ranking.
struct Data22 {
    int rank = 0;
    int characterID = 0;  // ClassType
    std::string characterName;
    int score = 0;
    bool isLocalPlayerAdded = false;  // by this client, below the places that the server lists
};
using RankingPlaceRecord = Data22;

/// Ranks below the third place count as one, and the best come first.
void SortAchievements(std::vector<Shared<AchievementRecord>>& achievements);

/// The result of one ranking.
struct Data24 {
    void CalculateRankUser();

    RankCategory rankTop = {};
    RankingPeriod rankType = {};
    std::vector<Shared<RankingPlaceRecord>> lstPlayer;
    int rank = 0;  // of the local player
};
using RankingResultRecord = Data24;

/// A reward for a place.
struct Data25 {
    std::int64_t itemId = 0;
    int itemType = 0;  // MainItemType
    int subType = 0;   // kind within the main type
    int unitType = 0;  // UnitType
    int unit = 0;
    int resource = 0;
};
using PrizeRecord = Data25;

/// The rewards for one place in one ranking.
struct Data26 {
    int rank = 0;
    int rankTop = 0;   // RankCategory
    int rankType = 0;  // RankingPeriod
    std::vector<Shared<PrizeRecord>> lstReward;
};
using RankingPrizesRecord = Data26;

/// When the rankings of a period end.
struct Data27 {
    int maxRank = 0;  // places that are ranked
    RankingPeriod rankType = {};
    std::string timeStart;  // time of day
    std::string timeEnd;    // and that of the end
};
using RankingTimesRecord = Data27;

/// A player in the race.
struct Data28 {
    int rank = 0;
    std::int64_t characterID = 0;  // ClassType
    std::string characterName;
    int score = 0;
    std::int64_t sysAvatarId = 0;  // what kind of avatar he wears
};
using RacerRecord = Data28;

/// The rewards for one place in a race.
struct Data29 {
    int rank = 0;
    RaceType raceType = {};
    std::vector<Shared<PrizeRecord>> lstReward;
};
using RacePrizesRecord = Data29;

/// A race: who collects the most points in its days.
struct Data30 {
    RaceType raceType = {};
    int pointTarget = 0;  // points that players shall reach
    std::string dateStart;
    std::string dateEnd;
    std::string timeStart;  // time of day
    std::string timeEnd;    // and that of the end
    int feeJoin = 0;        // gold
};
using RaceRecord = Data30;

/// A race that has ended.
struct Data31 {
    RaceType raceType = {};
    std::vector<Shared<RacerRecord>> playerRaces;
    std::string playerNameJoined;
};
using RaceResultRecord = Data31;

// Reward road

/// The tier of the reward road whose reward is taken.
struct Request17 {
    int T = 0;  // its stars
};
using StarRewardRequest = Request17;

/// How far the played character has come on the reward road.
struct Respond20 : Respond {
    int P = 0;      // star points
    std::string R;  // stars of the claimed tiers: "10,20"
};
using StarPointsReply = Respond20;

/// The reward of a tier.
struct Respond21 : Respond {
    std::vector<Shared<ItemRecord>> I;          // items
    std::int64_t G = 0;                         // gold balance
    std::int64_t D = 0;                         // gem balance
    std::uint8_t F = 0;                         // 1: the items are in the mailbox
    std::vector<Shared<AvatarRecord>> A;        // avatars
    std::vector<Shared<SkinTextureRecord>> ST;  // skin textures
};
using StarRewardReply = Respond21;

// Rankings

/// The ranking to show.
struct Request67 {
    RankCategory rankTop = {};
    RankingPeriod rankType = {};
};
using RankingListRequest = Request67;

/// What the player has reached in earlier periods.
struct Respond87 : Respond {
    void SortPreviousRanking();

    std::vector<Shared<AchievementRecord>> lstPreviousRank;
};
using PreviousRanksReply = Respond87;

/// Rankings that have ended since he was told last.
struct Respond88 : Respond {
    void SortResultRanking();

    std::vector<Shared<RankingResultRecord>> lstData;
};
using RankingResultReply = Respond88;

/// A ranking.
struct Respond89 : Respond {
    void GetLocalPlayerData();

    std::vector<Shared<RankingPlaceRecord>> lstData;
    Shared<RankingPlaceRecord> localPlyer = Share<RankingPlaceRecord>();
    std::int64_t sysAvatarId = 0;  // what kind of avatar the first one wears
    RankingPeriod rankType = {};
};
using RankingListReply = Respond89;

/// When rankings end, and what each place brings.
struct Respond90 : Respond {
    using PlaceRewards = OrderedMap<int, std::vector<Shared<PrizeRecord>>>;

    void UpdateData();
    int MaxRank(RankingPeriod period) const;

    std::vector<Shared<RankingPrizesRecord>> lstConfig;
    std::vector<Shared<RankingTimesRecord>> lstConfigRankDetail;
    std::string outTopDaily;
    std::string outTopWeekly;
    std::string outTopMonthly;
    std::string timeStartDaily;
    std::string timeEndDaily;
    std::string timeStartWeekly;
    std::string timeEndWeekly;
    std::string timeStartMonthly;
    std::string timeEndMonthly;
    int maxRankDaily = 0;
    int maxRankWeekly = 0;
    int maxRankMonthly = 0;
    OrderedMap<RankingPeriod, OrderedMap<RankCategory, PlaceRewards>> rewardsConfig;
};
using RankingConfigReply = Respond90;

// Race

/// The race to show.
struct Request68 {
    RaceType raceType = {};
};
using RaceStandingsRequest = Request68;

/// The races of these days, and what each place brings.
struct Respond91 : Respond {
    void UpdateData();

    std::vector<Shared<RacePrizesRecord>> lstConfig;
    std::vector<Shared<RaceRecord>> lstConfigRaceDetail;
    RaceType currentRaceType = {};
    DateTime dateStartRace;
    DateTime dateEndRace;
    std::string timeStart;
    std::string timeEnd;
    int targetPoint = 0;
    int feeJoinRace = 0;
    OrderedMap<RaceType, RankingConfigReply::PlaceRewards> rewardsConfig;
};
using RaceConfigReply = Respond91;

/// The last race, as long as its player has not seen the result.
struct Respond92 : Respond {
    void UpdateData();

    Shared<RaceResultRecord> data = Share<RaceResultRecord>();
    int rank = 0;  // of the local player
};
using RaceResultReply = Respond92;

/// Who takes part in a race, the best first.
struct Respond93 : Respond {
    void UpdateData();

    std::vector<Shared<RacerRecord>> lstData;
    int rank = 0;  // of the local player
};
using RaceStandingsReply = Respond93;

/// The player takes part now.
struct Respond94 : Respond {
    std::int64_t gold = 0;  // balance after the fee
};
using JoinRaceReply = Respond94;

namespace NetworkKey {
inline constexpr MessageKey<void, StarPointsReply> StarPoints{33};
inline constexpr MessageKey<StarRewardRequest, StarRewardReply> StarReward{34};
inline constexpr MessageKey<void, RankingConfigReply> RankingConfig{74};
inline constexpr MessageKey<void, PreviousRanksReply> PreviousRanks{75};
inline constexpr MessageKey<void, RankingResultReply> RankingResult{76};
inline constexpr MessageKey<void, Respond> RankingResultSeen{77};
inline constexpr MessageKey<RankingListRequest, RankingListReply> RankingList{78};
inline constexpr MessageKey<void, RaceConfigReply> RaceConfig{79};
inline constexpr MessageKey<void, RaceResultReply> RaceResult{80};
inline constexpr MessageKey<void, Respond> RaceResultSeen{81};
inline constexpr MessageKey<RaceStandingsRequest, RaceStandingsReply> RaceStandings{82};
inline constexpr MessageKey<void, JoinRaceReply> JoinRace{83};
}  // namespace NetworkKey
