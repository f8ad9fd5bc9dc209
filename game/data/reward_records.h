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
    std::vector<Shared<ItemRecord>> ItemInformationDatas;  // attachments
};
using ReadMailReply = Respond8;

/// A mail, as the list shows it.
struct Data6 {
    std::int64_t ID = 0;
    std::string SD;                        // sender
    std::string SJ;                        // subject
    std::string ST;                        // when it was sent
    bool IO = false;                       // opened
    bool IT = false;                       // has attachments
    bool IR = false;                       // they were received
    Local<Shared<ReadMailReply>> Content;  // once it was read
};
using MailRecord = Data6;

/// The mailbox.
struct Respond7 : Respond {
    std::vector<Shared<MailRecord>> D;  // mails
};
using MailListReply = Respond7;

/// The mail to read.
struct Request3 {
    std::int64_t MId = 0;  // mail
};
using ReadMailRequest = Request3;

/// Mails to delete, or whose attachments to take.
struct Request4 {
    std::int64_t MI = 0;  // mail
    std::uint8_t F = 0;   // 0: every mail, 1: this one
};
using MailRequest = Request4;

/// What the attachments were.
struct Respond9 : Respond {
    std::vector<Shared<ItemRecord>> Items;
    std::int64_t D = 0;                         // gem balance
    std::int64_t G = 0;                         // gold balance
    std::vector<Shared<AvatarRecord>> A;        // avatars
    std::vector<Shared<SkinTextureRecord>> ST;  // skin textures
};
using MailAttachmentsReply = Respond9;

/// A gift code.
struct Request8 {
    std::string C;  // as it was typed
};
using GiftCodeRequest = Request8;

/// What the code has brought.
struct Respond12 : Respond {
    std::int64_t D = 0;  // gem balance
    std::int64_t G = 0;  // gold balance
    std::vector<Shared<ItemRecord>> Items;
    std::vector<Shared<AvatarRecord>> A;        // avatars
    std::vector<Shared<SkinTextureRecord>> ST;  // skin textures
};
using GiftCodeReply = Respond12;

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
    std::string TD;                  // the server's day
    int DN = 0;                      // days on which the player came, with this one
    std::vector<int> DR;             // those whose gifts he has taken
    Local<std::vector<Shared<DailyLoginRewardData>>> DailyLoginReward;
};
using DailyLoginReply = Respond81;

/// The day whose reward is taken.
struct Request64 {
    int T = 0;  // day, from 1
};
using DailyLoginRewardRequest = Request64;

/// The reward of a day.
struct Respond82 : Respond {
    std::vector<Shared<ItemRecord>> I;          // items
    std::int64_t G = 0;                         // gold balance
    std::int64_t D = 0;                         // gem balance
    std::uint8_t F = 0;                         // 1: the items are in the mailbox
    std::vector<Shared<AvatarRecord>> A;        // avatars
    std::vector<Shared<SkinTextureRecord>> ST;  // skin textures
};
using DailyLoginRewardReply = Respond82;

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
using QuestRewardRecord = Data20;

/// A quest.
struct Data21 {
    void UpdateData();
    void UpdateDataNewQuest(const Data21& quest);

    std::int64_t SQID = 0;                      // this very quest
    std::int64_t SQDID = 0;                     // its definition
    std::string N;                              // name
    std::string D;                              // description
    int S = 0;                                  // unused
    std::string M;                              // game mode
    int L = 0;                                  // its place; 0 is the bonus quest, which counts the others
    std::string P;                              // progress: "id=value"
    std::string C;                              // condition: "id=value"
    std::vector<Shared<QuestRewardRecord>> IT;  // rewards
    int ID = 0;                                 // what counts, by its number in quests.csv
    int Condition = 0;                          // how often
    int Parameter = 0;                          // how often it was done
    bool IsNewQuest = false;
    GameMode GameModeBot = GameMode::RANDOM;
    Local<std::string> iconMode;  // address of the picture
};
using QuestRecord = Data21;

/// The quests of the day.
struct Respond83 : Respond {
    void UpdateData();
    void SortListQuest();

    std::vector<Shared<QuestRecord>> ITQ;  // quests
    std::vector<std::int64_t> SQIDS;       // their ids
    int NQD = 0;                           // quests done
    Local<DateTime> Day;                   // whose quests they are; none after a failure
};
using DailyQuestsReply = Respond83;

/// The quest whose reward is taken, or that is exchanged for another.
struct Request65 {
    std::int64_t SQID = 0;  // quest
};
using QuestRequest = Request65;

/// The reward of a quest.
struct Respond84 : Respond {
    std::vector<Shared<ItemRecord>> I;         // items
    std::int64_t G = 0;                        // gold balance
    std::int64_t D = 0;                        // gem balance
    std::uint8_t F = 0;                        // 1: the items are in the mailbox
    std::vector<Shared<WeaponSkinRecord>> ST;  // weapon skins
    std::vector<Shared<AvatarRecord>> A;       // avatars
};
using QuestRewardReply = Respond84;

/// The quests after one was exchanged.
struct Respond85 : Respond {
    void UpdateNewQuest();

    std::vector<Shared<QuestRecord>> ITQ;  // quests
    Shared<QuestRecord> NewQuest = Share<QuestRecord>();
};
using NewQuestReply = Respond85;

/// How far a quest came in a match against bots.
struct DailyQuestInfo {
    std::int64_t SQID = 0;   // this very quest
    std::int64_t SQDID = 0;  // its definition
    std::string P;           // progress: "id=value"
};

namespace NetworkKey {
inline constexpr MessageKey<void, MailListReply> MailList{19};
inline constexpr MessageKey<ReadMailRequest, ReadMailReply> ReadMail{22};
inline constexpr MessageKey<MailRequest, Respond> DeleteMail{23};
inline constexpr MessageKey<MailRequest, MailAttachmentsReply> MailAttachments{24};
inline constexpr MessageKey<GiftCodeRequest, GiftCodeReply> GiftCode{36};
inline constexpr MessageKey<void, DailyLoginReply> DailyLogin{64};
inline constexpr MessageKey<DailyLoginRewardRequest, DailyLoginRewardReply> DailyLoginReward{65};
inline constexpr MessageKey<void, DailyQuestsReply> DailyQuests{71};
inline constexpr MessageKey<QuestRequest, QuestRewardReply> QuestReward{72};
inline constexpr MessageKey<QuestRequest, NewQuestReply> NewQuest{73};
}  // namespace NetworkKey
