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

/// Ranks below the third place count as one, and the best come first.
void SortAchievements(std::vector<Shared<Data23>>& achievements);

/// The result of one ranking.
struct Data24 {
    void CalculateRankUser();

    RankCategory rankTop = {};
    RankingPeriod rankType = {};
    std::vector<Shared<Data22>> lstPlayer;
    int rank = 0;  // of the local player
};

/// A reward for a place.
struct Data25 {
    std::int64_t itemId = 0;
    int itemType = 0;  // MainItemType
    int subType = 0;   // kind within the main type
    int unitType = 0;  // UnitType
    int unit = 0;
    int resource = 0;
};

/// The rewards for one place in one ranking.
struct Data26 {
    int rank = 0;
    int rankTop = 0;   // RankCategory
    int rankType = 0;  // RankingPeriod
    std::vector<Shared<Data25>> lstReward;
};

/// When the rankings of a period end.
struct Data27 {
    int maxRank = 0;  // places that are ranked
    RankingPeriod rankType = {};
    std::string timeStart;  // time of day
    std::string timeEnd;    // and that of the end
};

/// A player in the race.
struct Data28 {
    int rank = 0;
    std::int64_t characterID = 0;  // ClassType
    std::string characterName;
    int score = 0;
    std::int64_t sysAvatarId = 0;  // what kind of avatar he wears
};

/// The rewards for one place in a race.
struct Data29 {
    int rank = 0;
    RaceType raceType = {};
    std::vector<Shared<Data25>> lstReward;
};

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

/// A race that has ended.
struct Data31 {
    RaceType raceType = {};
    std::vector<Shared<Data28>> playerRaces;
    std::string playerNameJoined;
};

// Reward road

/// The tier of the reward road whose reward is taken.
struct Request17 {
    int T = 0;  // its stars
};

/// How far the played character has come on the reward road.
struct Respond20 : Respond {
    int P = 0;      // star points
    std::string R;  // stars of the claimed tiers: "10,20"
};

/// The reward of a tier.
struct Respond21 : Respond {
    std::vector<Shared<Data3>> I;    // items
    std::int64_t G = 0;              // gold balance
    std::int64_t D = 0;              // gem balance
    std::uint8_t F = 0;              // 1: the items are in the mailbox
    std::vector<Shared<Data1>> A;    // avatars
    std::vector<Shared<Data17>> ST;  // skin textures
};

// Rankings

/// The ranking to show.
struct Request67 {
    RankCategory rankTop = {};
    RankingPeriod rankType = {};
};

/// What the player has reached in earlier periods.
struct Respond87 : Respond {
    void SortPreviousRanking();

    std::vector<Shared<Data23>> lstPreviousRank;
};

/// Rankings that have ended since he was told last.
struct Respond88 : Respond {
    void SortResultRanking();

    std::vector<Shared<Data24>> lstData;
};

/// A ranking.
struct Respond89 : Respond {
    void GetLocalPlayerData();

    std::vector<Shared<Data22>> lstData;
    Shared<Data22> localPlyer = Share<Data22>();
    std::int64_t sysAvatarId = 0;  // what kind of avatar the first one wears
    RankingPeriod rankType = {};
};

/// When rankings end, and what each place brings.
struct Respond90 : Respond {
    using PlaceRewards = OrderedMap<int, std::vector<Shared<Data25>>>;

    void UpdateData();
    int MaxRank(RankingPeriod period) const;

    std::vector<Shared<Data26>> lstConfig;
    std::vector<Shared<Data27>> lstConfigRankDetail;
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

// Race

/// The race to show.
struct Request68 {
    RaceType raceType = {};
};

/// The races of these days, and what each place brings.
struct Respond91 : Respond {
    void UpdateData();

    std::vector<Shared<Data29>> lstConfig;
    std::vector<Shared<Data30>> lstConfigRaceDetail;
    RaceType currentRaceType = {};
    DateTime dateStartRace;
    DateTime dateEndRace;
    std::string timeStart;
    std::string timeEnd;
    int targetPoint = 0;
    int feeJoinRace = 0;
    OrderedMap<RaceType, Respond90::PlaceRewards> rewardsConfig;
};

/// The last race, as long as its player has not seen the result.
struct Respond92 : Respond {
    void UpdateData();

    Shared<Data31> data = Share<Data31>();
    int rank = 0;  // of the local player
};

/// Who takes part in a race, the best first.
struct Respond93 : Respond {
    void UpdateData();

    std::vector<Shared<Data28>> lstData;
    int rank = 0;  // of the local player
};

/// The player takes part now.
struct Respond94 : Respond {
    std::int64_t gold = 0;  // balance after the fee
};

namespace NetworkKey {
inline constexpr MessageKey<void, Respond20> StarPoints{33};
inline constexpr MessageKey<Request17, Respond21> StarReward{34};
inline constexpr MessageKey<void, Respond90> RankingConfig{74};
inline constexpr MessageKey<void, Respond87> PreviousRanks{75};
inline constexpr MessageKey<void, Respond88> RankingResult{76};
inline constexpr MessageKey<void, Respond> RankingResultSeen{77};
inline constexpr MessageKey<Request67, Respond89> RankingList{78};
inline constexpr MessageKey<void, Respond91> RaceConfig{79};
inline constexpr MessageKey<void, Respond92> RaceResult{80};
inline constexpr MessageKey<void, Respond> RaceResultSeen{81};
inline constexpr MessageKey<Request68, Respond93> RaceStandings{82};
inline constexpr MessageKey<void, Respond94> JoinRace{83};
}  // namespace NetworkKey
