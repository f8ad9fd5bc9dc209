#pragma once

#include "game/data/data2.h"
#include "game/data/message_key.h"
#include "game/data/respond.h"

struct DailyQuestInfo;
using OfflineResultReply = struct Respond70;

/// The score of a player.
struct Data11 {
    /// From the player of the room with this name.
    void Initialize();
    void UpdateData(const CharacterRecord& player);
    void TakeReward(const OfflineResultReply& reward);

    std::int64_t PI = 0;  // character
    std::string N;        // name
    bool IsScoreLocalPlayer = false;
    int CID = 0;           // ClassType
    int TI = 0;            // team
    std::int16_t K = 0;    // kills
    std::int16_t D = 0;    // deaths
    std::int16_t A = 0;    // assists
    int MP = 0;            // points
    std::int16_t EXP = 0;  // experience earned
    std::int64_t G = 0;    // gold earned
    std::int16_t SP = 0;   // skill points earned
    std::uint8_t DUR = 2;  // what the match has cost worn things of their durability
    std::int16_t LG = 0;   // gold that the day can still bring
    std::string RW;        // cards: "item,MainItemType,units,UnitType,0/..."
    int LS = 0;            // star points after the match
    std::vector<Shared<ItemRecord>> LuckyCardDatas;
    Shared<AchievementRecord> HighestLastRank = Share<AchievementRecord>();
    int VarnokStarPoint = 0;
};
using ScoreRecord = Data11;

/// How a match has ended, for all.
struct Respond53 : Respond {
    MatchWinner W = {};                   // the team that has won
    std::vector<Shared<ScoreRecord>> LP;  // scores, the best first
    ::GameOverResult GameOverResult = {};
    std::string MW;  // best player of the winners
    std::string ML;  // best player of the others
    Shared<ScoreRecord> LocalPlayerScore;
};
using MatchResultNews = Respond53;

/// Cards of a result that the player does not own yet.
struct Request45 {
    std::string IT;  // "item,1,MainItemType;..."
};
using ResultRewardRequest = Request45;

/// He owns them now.
struct Respond54 : Respond {
    std::vector<Shared<ItemRecord>> Items;
    std::vector<Shared<SkinTextureRecord>> LST;  // skin textures
};
using ResultRewardReply = Respond54;

/// Not sent.
struct PlayerInfo {
    std::string Name;
    int Team_Id = 0;
    int Result = 0;
    int Kill = 0;
    int Death = 0;
    int Assist = 0;
    int MP = 0;
    int EXP = 0;
    int Gold = 0;
    int Skill_Point = 0;
    std::string Reward;
};

/// Not sent.
struct Respond86 : Respond {
    std::string Game_Id;
    int Map_Id = 0;
    std::string Result;
    Local<std::vector<Shared<PlayerInfo>>> Infos;
    int LimitGold = 0;
};

/// A stack of items from which some were taken for the next match.
struct Data12 {
    std::int64_t Player_Item_Id = 0;
    std::int16_t Item_Type = 0;
    int Pack = 0;  // its slot, as in ItemRecord::PK
    int Unit = 0;  // units taken
};
using TakenStackRecord = Data12;

/// A stack of items after a match.
struct Data13 {
    std::int64_t Player_Item_Id = 0;
    int Unit = 0;  // units left
};
using RemainingStackRecord = Data13;

/// What the player did in a match against bots.
struct Data14 {
    std::int64_t PI = 0;                 // character
    std::string Player_Item_Id_Weapons;  // worn things that wear out: "id;id;"
    std::string Player_Item_Id_Consume;  // items and what is left of them: "id,units|id,units|"
    std::vector<Shared<RemainingStackRecord>> ItemLst;
    std::vector<Shared<TakenStackRecord>> ItemPack;
    int MaxCombo = 0;
    int TeamID = 0;
    std::int64_t UserID = 0;
    std::string End_time;
    bool IsTut = false;  // always, against bots
    std::string N;       // character
    std::int16_t K = 0;  // kills
    std::int16_t D = 0;  // deaths
    std::int16_t A = 0;  // assists
    int MP = 0;          // points
    int DUR = 0;         // as in ScoreRecord
    std::string RW;      // unused, as the next two
    int ELO = 0;
    int LS = 0;
    std::vector<Shared<DailyQuestInfo>> DailyQuestsData;
};
using OfflineScoreRecord = Data14;

/// How a match against bots has ended. The server checks whether it can be true.
struct Request49 {
    Shared<OfflineScoreRecord> resultUser = Share<OfflineScoreRecord>();
    int winner = 0;      // MatchWinner
    std::string MW;      // best player of the winners
    std::string ML;      // best player of the others
    std::string GameId;  // GameMode by name
    int MapId = 0;
    std::string Kills;   // of the teams: "7|12"
    std::string Result;  // the same
    std::string Start_time;
    std::string End_time;
};
using OfflineResultRequest = Request49;

/// What that match has brought. The names are those of ScoreRecord.
struct Respond70 : Respond {
    std::string RW;
    std::int16_t EXP = 0;
    std::int64_t G = 0;
    std::int16_t SP = 0;
    std::int16_t LG = 0;
    int LS = 0;
    // What the player has now
    std::int64_t Gold = 0;
    std::int64_t Gems = 0;
    int Experience = 0;
    int SkillPoints = 0;
};
using OfflineResultReply = Respond70;

namespace NetworkKey {
inline constexpr MessageKey<ResultRewardRequest, ResultRewardReply> ResultReward{30};
inline constexpr MessageKey<OfflineResultRequest, OfflineResultReply> OfflineResult{1010};
inline constexpr MessageKey<void, MatchResultNews> MatchResult{157};
}  // namespace NetworkKey
