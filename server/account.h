#pragma once

#include "game/data/account_records.h"
#include "game/data/data2.h"

using RoomRecord = struct Respond29;
using OfflineResultReply = struct Respond70;

// What the server keeps of its players. Item kinds are rows of content/tables/items.csv.

/// An item that somebody owns.
struct Item {
    std::int64_t Id = 0;  // unique in its account
    int Kind = 0;
    int Units = 1;
    int Slot = 0;  // where it is worn, as in ItemRecord::PK; 0: it is not
    int Order = 0;
    int Durability = 100;
    int Experience = 0;  // of its enhancement
    std::string Expires;
    bool IsNew = false;
    bool IsDefault = false;       // cannot be sold
    std::int64_t SharedFrom = 0;  // the character that put it into the shared storage
};

/// A look that somebody owns.
struct OwnedAvatar {
    std::int64_t Id = 0;
    int Kind = 0;
    bool IsWorn = false;
    bool IsDefault = false;
    bool IsNew = false;
};

struct Character {
    Item* FindItem(std::int64_t id);
    const Item* FindItem(std::int64_t id) const { return const_cast<Character*>(this)->FindItem(id); }
    const OwnedAvatar* WornAvatar() const;
    /// With the skins that were made for it.
    void RemoveItem(std::int64_t id);

    std::int64_t Id = 0;
    std::string Name;
    int Class = 0;
    int Experience = 0;
    std::int64_t Gold = 0;
    int SkillPoints = 0;  // earned, whether spent or not
    std::vector<SkillRecord> Skills;
    std::vector<Item> Items;
    std::vector<OwnedAvatar> Avatars;
    std::vector<SkinTextureRecord> SkinTextures;
    std::vector<WeaponSkinRecord> Skins;
    int Stars = 0;
    std::vector<int> ClaimedStars;
    OrderedMap<RankingPeriod, DateTime> PaidRankings;  // the start of the last one
    int ItemsShared = 0;                               // today
};

/// Something to be given: so many units of an item, gold, gems, a look or a pattern.
struct Gift {
    int Kind = 0;
    int Units = 1;
};

struct Mail {
    std::int64_t Id = 0;
    DateTime Sent;
    std::string Title;  // names of texts
    std::string Content;
    std::vector<Gift> Gifts;
    bool IsOpened = false;
    bool IsReceived = false;  // the gifts
};

struct Quest {
    std::int64_t Id = 0;
    int Kind = 0;
    int Place = 0;  // 0 counts the others
    int Progress = 0;
    int Claimed = 0;  // milestones
    bool IsReplacement = false;
};

/// How far the calendar of daily gifts has come.
struct Calendar {
    std::int64_t Event = 0;
    DateTime Start;
    int Day = 0;  // days on which the player came
    std::vector<int> Claimed;
};

/// A race that a character has entered.
struct RaceEntry {
    DateTime Start;
    std::string Character;
    bool IsPaid = false;
};

struct Purchase {
    std::int64_t Offer = 0;
    int Count = 0;  // in the current period
    DateTime Last;
    int PaidDays = 0;  // of a subscription
};

/// A match against bots that the client plays by itself.
struct RunningMatch {
    Shared<RoomRecord> Room;  // none: there is no match
    DateTime Start;
    std::string Character;
};

/// The last of them. Its player may ask again when he has not heard of it, even in the middle of the next.
struct PaidMatch {
    std::string Start;
    Shared<OfflineResultReply> Reward;
};

struct HeroProfile {
    std::int64_t Id = 0;
    std::string Name;
    int Class = 0;
    int Stars = 0;
    int Look = 0;  // the avatar it wears
};

/// What others see of a player, a small part of his account.
struct Profile {
    /// None when he plays nobody.
    const HeroProfile* Current() const;

    std::int64_t Id = 0;  // of the account
    std::string FriendsId;
    std::string FriendsName;
    std::string Picture;
    std::string FacebookId;
    DateTime LastSignIn;
    DateTime LastSeen;
    std::vector<HeroProfile> Heroes;
    std::string CurrentCharacter;
};

struct Account {
    /// None when there is no such character.
    Character* Find(const std::string& name);
    Character* Current() { return Find(CurrentCharacter); }
    const Character* Find(const std::string& name) const { return const_cast<Account*>(this)->Find(name); }
    const Character* Current() const { return Find(CurrentCharacter); }
    std::int64_t NextId() { return ++LastId; }
    /// Whoever is not here left then. A server that was killed knows only when he came.
    DateTime LastSeen() const { return std::max(LastSignIn, LastSignOut); }
    Profile SeenByOthers() const;

    std::int64_t Id = 0;
    std::int64_t Gems = 0;
    LinkAccountRequest Links;
    std::string PlayerId;   // as others know him
    std::string FriendsId;  // the same; empty: not signed up to the friends service
    std::string FriendsName;
    std::string Picture;
    std::vector<std::string> Favourites;
    DateTime LastSignIn;
    DateTime LastSignOut;
    std::vector<Character> Characters;
    std::string CurrentCharacter;
    std::vector<Item> SharedItems;
    std::int64_t LastId = 0;  // of what the account owns
    RunningMatch Match;
    PaidMatch LastPaid;
    std::int64_t MissedGold = 0;  // of a match with people whose end he has not heard of yet
    std::vector<Mail> Mails;
    std::vector<Quest> Quests;
    Calendar DailyLogin;
    std::vector<Purchase> Purchases;
    std::vector<RaceEntry> Races;        // the last ones
    std::vector<std::string> GiftCodes;  // that were used
    DateTime PenanceEnd;                 // no matches until then

    // Of one day
    DateTime Today;
    int MatchesToday = 0;
    int MatchesLeft = 0;
    int MatchesIdled = 0;
    std::int64_t GoldFromMatches = 0;
};
