#pragma once

#include "game/data/data3.h"
#include "game/data/message_key.h"
#include "game/data/respond.h"

struct DailyLoginRewardData;

// Mail and gift codes. G and D of the rewards are the new balances of gold and gems.

/// A mail that was read.
struct Respond8 : Respond {
    std::string CT;  // text
    std::string IT;  // attachments: "item,units,UnitType,look,MainItemType|..."
    std::vector<Shared<Data3>> ItemInformationDatas;  // attachments
};

/// A mail, as the list shows it.
struct Data6 {
    std::int64_t ID = 0;
    std::string SD;                   // sender
    std::string SJ;                   // subject
    std::string ST;                   // when it was sent
    bool IO = false;                  // opened
    bool IT = false;                  // has attachments
    bool IR = false;                  // they were received
    Local<Shared<Respond8>> Content;  // once it was read
};

/// The mailbox.
struct Respond7 : Respond {
    std::vector<Shared<Data6>> D;  // mails
};

/// The mail to read.
struct Request3 {
    std::int64_t MId = 0;  // mail
};

/// Mails to delete, or whose attachments to take.
struct Request4 {
    std::int64_t MI = 0;  // mail
    std::uint8_t F = 0;   // 0: every mail, 1: this one
};

/// What the attachments were.
struct Respond9 : Respond {
    std::vector<Shared<Data3>> Items;
    std::int64_t D = 0;              // gem balance
    std::int64_t G = 0;              // gold balance
    std::vector<Shared<Data1>> A;    // avatars
    std::vector<Shared<Data17>> ST;  // skin textures
};

/// A gift code.
struct Request8 {
    std::string C;  // as it was typed
};

/// What the code has brought.
struct Respond12 : Respond {
    std::int64_t D = 0;  // gem balance
    std::int64_t G = 0;  // gold balance
    std::vector<Shared<Data3>> Items;
    std::vector<Shared<Data1>> A;    // avatars
    std::vector<Shared<Data17>> ST;  // skin textures
};

// Daily login

/// The calendar of rewards for each day with a login.
struct Respond81 : Respond {
    /// Dates from Info, rewards from Items.
    void UpdateData();

    bool IsEnd = false;
    std::string Info;  // "start|end||is active|event"
    std::int64_t EventId = 0;
    bool IsActive = false;
    DateTime StartTime;
    DateTime EndTime;
    std::vector<std::string> Items;  // a line of the table for each day
    Local<std::vector<Shared<DailyLoginRewardData>>> DailyLoginReward;
};

/// The day whose reward is taken.
struct Request64 {
    int T = 0;  // day, from 1
};

/// The reward of a day.
struct Respond82 : Respond {
    std::vector<Shared<Data3>> I;    // items
    std::int64_t G = 0;              // gold balance
    std::int64_t D = 0;              // gem balance
    std::uint8_t F = 0;              // 1: the items are in the mailbox
    std::vector<Shared<Data1>> A;    // avatars
    std::vector<Shared<Data17>> ST;  // skin textures
};

// Daily quests

/// A reward of a quest.
struct Data20 {
    std::int64_t Item_Id = 0;
    int Item_Type = 0;  // MainItemType
    int Sub_Type = 0;   // kind within the main type
    int Unit_Type = 0;  // UnitType
    int Unit = 0;
    int Order = 0;
    int Resource = 0;
};

/// A quest.
struct Data21 {
    void UpdateData();
    void UpdateDataNewQuest(const Data21& quest);

    std::int64_t SQID = 0;           // this very quest
    std::int64_t SQDID = 0;          // its definition
    std::string N;                   // name
    std::string D;                   // description
    int S = 0;                       // unused
    std::string M;                   // game mode
    int L = 0;                       // its place; 0 is the bonus quest, which counts the others
    std::string P;                   // progress: "id=value"
    std::string C;                   // condition: "id=value"
    std::vector<Shared<Data20>> IT;  // rewards
    int ID = 0;
    int Condition = 0;
    int Parameter = 0;
    bool IsNewQuest = false;
    GameMode GameModeBot = GameMode::RANDOM;
    Local<std::string> iconMode;  // address of the picture
};

/// The quests of the day.
struct Respond83 : Respond {
    void UpdateData();
    void SortListQuest();

    std::vector<Shared<Data21>> ITQ;  // quests
    std::vector<std::int64_t> SQIDS;  // their ids
    int NQD = 0;                      // quests done
    Local<DateTime> Day;              // whose quests they are; none after a failure
};

/// The quest whose reward is taken, or that is exchanged for another.
struct Request65 {
    std::int64_t SQID = 0;  // quest
};

/// The reward of a quest.
struct Respond84 : Respond {
    std::vector<Shared<Data3>> I;    // items
    std::int64_t G = 0;              // gold balance
    std::int64_t D = 0;              // gem balance
    std::uint8_t F = 0;              // 1: the items are in the mailbox
    std::vector<Shared<Data16>> ST;  // weapon skins
    std::vector<Shared<Data1>> A;    // avatars
};

/// The quests after one was exchanged.
struct Respond85 : Respond {
    void UpdateNewQuest();

    std::vector<Shared<Data21>> ITQ;  // quests
    Shared<Data21> NewQuest = Share<Data21>();
};

/// How far a quest came in a match against bots.
struct DailyQuestInfo {
    std::int64_t SQID = 0;   // this very quest
    std::int64_t SQDID = 0;  // its definition
    std::string P;           // progress: "id=value"
};

namespace NetworkKey {
inline constexpr MessageKey<void, Respond7> MailList{19};
inline constexpr MessageKey<Request3, Respond8> ReadMail{22};
inline constexpr MessageKey<Request4, Respond> DeleteMail{23};
inline constexpr MessageKey<Request4, Respond9> MailAttachments{24};
inline constexpr MessageKey<Request8, Respond12> GiftCode{36};
inline constexpr MessageKey<void, Respond81> DailyLogin{64};
inline constexpr MessageKey<Request64, Respond82> DailyLoginReward{65};
inline constexpr MessageKey<void, Respond83> DailyQuests{71};
inline constexpr MessageKey<Request65, Respond84> QuestReward{72};
inline constexpr MessageKey<Request65, Respond85> NewQuest{73};
}  // namespace NetworkKey
