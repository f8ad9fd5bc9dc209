#pragma once

#include "game/data/account_records.h"

// What the server keeps of its players. Item kinds are the rows of ItemKinds.

/// An item that somebody owns.
struct Item {
    std::int64_t Id = 0;  // unique in its account
    int Kind = 0;
    int Units = 1;
    int Slot = 0;  // where it is worn, as in Data3::PK; 0: it is not
    int Order = 0;
    int Durability = 100;
    int Experience = 0;   // of its enhancement
    std::string Bonuses;  // what the enhancement gave: "DN=10;CR=5"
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

    std::int64_t Id = 0;
    std::string Name;
    int Class = 0;
    int Experience = 0;
    std::int64_t Gold = 0;
    int SkillPoints = 0;  // earned, whether spent or not
    std::vector<Data5> Skills;
    std::vector<Item> Items;
    std::vector<OwnedAvatar> Avatars;
    std::vector<Data17> SkinTextures;
    std::vector<Data16> Skins;
    int Stars = 0;
    std::vector<int> ClaimedStars;
};

struct Account {
    /// None when there is no such character.
    Character* Find(const std::string& name);
    Character* Current() { return Find(CurrentCharacter); }
    const Character* Current() const { return const_cast<Account*>(this)->Current(); }
    std::int64_t NextId() { return ++LastId; }

    std::int64_t Id = 0;
    std::int64_t Gems = 0;
    Request2 Links;
    std::string FriendsId;
    std::vector<Character> Characters;
    std::string CurrentCharacter;
    std::vector<Item> SharedItems;
    std::int64_t LastId = 0;  // of what the account owns
    int MatchesToday = 0;
    DateTime Today;  // the day that the counts of a day belong to
};
