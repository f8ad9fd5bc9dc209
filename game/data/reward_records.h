#pragma once

#include "game/data/data3.h"
#include "game/data/respond.h"

struct DailyLoginRewardData;

// Mail and gift codes. G and D of the rewards are the new balances of gold and gems.

struct Respond8 : Respond {
    std::string CT;  // text
    std::string IT;
    std::vector<Shared<Data3>> ItemInformationDatas;  // attachments
};

/// A mail.
struct Data6 {
    std::int64_t ID = 0;
    std::string SD;  // date
    std::string SJ;  // subject
    std::string ST;
    bool IO = false;                  // opened
    bool IT = false;                  // has attachments
    bool IR = false;                  // they were received
    Local<Shared<Respond8>> Content;  // once it was read
};

struct Respond7 : Respond {
    std::vector<Shared<Data6>> D;
};

struct Request3 {
    std::int64_t MId = 0;
};

struct Request4 {
    std::int64_t MI = 0;
    std::uint8_t F = 0;  // 0: every mail, 1: this one
};

struct Respond9 : Respond {
    std::vector<Shared<Data3>> Items;
    std::int64_t D = 0;
    std::int64_t G = 0;
    std::vector<Shared<Data1>> A;
    std::vector<Shared<Data17>> ST;
};

struct Request8 {
    std::string C;
};

struct Respond12 : Respond {
    std::int64_t D = 0;
    std::int64_t G = 0;
    std::vector<Shared<Data3>> Items;
    std::vector<Shared<Data1>> A;
    std::vector<Shared<Data17>> ST;
};

// Daily login

struct Respond81 : Respond {
    /// Dates from Info, rewards from Items.
    void UpdateData();

    bool IsEnd = false;
    std::string Info;
    std::int64_t EventId = 0;
    bool IsActive = false;
    DateTime StartTime;
    DateTime EndTime;
    std::vector<std::string> Items;
    Local<std::vector<Shared<DailyLoginRewardData>>> DailyLoginReward;
};

struct Request64 {
    int T = 0;  // day
};

struct Respond82 : Respond {
    std::vector<Shared<Data3>> I;
    std::int64_t G = 0;
    std::int64_t D = 0;
    std::uint8_t F = 0;
    std::vector<Shared<Data1>> A;
};

// Daily quests

struct Data20 {
    std::int64_t Item_Id = 0;
    int Item_Type = 0;
    int Sub_Type = 0;
    int Unit_Type = 0;
    int Unit = 0;
    int Order = 0;
    int Resource = 0;
};

/// A quest.
struct Data21 {
    void UpdateData();
    void UpdateDataNewQuest(const Data21& quest);

    std::int64_t SQID = 0;
    std::int64_t SQDID = 0;  // its definition
    std::string N;
    std::string D;
    int S = 0;
    std::string M;  // game mode
    int L = 0;      // its place; 0 is the bonus quest, which counts the others
    std::string P;  // progress: "id=value"
    std::string C;  // condition: "id=value"
    std::vector<Shared<Data20>> IT;
    int ID = 0;
    int Condition = 0;
    int Parameter = 0;
    bool IsNewQuest = false;
    GameMode GameModeBot = GameMode::RANDOM;
    Local<std::string> iconMode;  // address of the picture
};

struct Respond83 : Respond {
    void UpdateData();
    void SortListQuest();

    std::vector<Shared<Data21>> ITQ;
    std::vector<std::int64_t> SQIDS;
    int NQD = 0;          // quests done
    Local<DateTime> Day;  // whose quests they are; none after a failure
};

struct Request65 {
    std::int64_t SQID = 0;
};

struct Respond84 : Respond {
    std::vector<Shared<Data3>> I;
    std::int64_t G = 0;
    std::int64_t D = 0;
    std::uint8_t F = 0;
    std::vector<Shared<Data16>> ST;
    std::vector<Shared<Data1>> A;
};

struct Respond85 : Respond {
    void UpdateNewQuest();

    std::vector<Shared<Data21>> ITQ;
    Shared<Data21> NewQuest = Share<Data21>();
};

/// How far a quest came in a match against bots.
struct DailyQuestInfo {
    std::int64_t SQID = 0;
    std::int64_t SQDID = 0;
    std::string P;
};
