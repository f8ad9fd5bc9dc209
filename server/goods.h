#pragma once

#include "server/visit.h"

/// What a player has just got, as replies list it.
struct Goods {
    std::vector<Shared<Data3>> items;
    std::vector<Shared<Data1>> avatars;
    std::vector<Shared<Data17>> textures;  // with the new quantities
    bool isInMail = false;                 // the inventory is full
};

/// Gold and gems always arrive. The rest goes into the inventory, or all of it into the mailbox when it is
/// full.
Goods Give(Visit& visit, const std::vector<Gift>& gifts);

/// The texts are names of localisation keys.
void SendMail(Visit& visit, std::string title, std::string content, std::vector<Gift> gifts);

/// Refuses who does not have so much.
void PayGold(Character& character, std::int64_t price);
void PayGems(Account& account, std::int64_t price);

/// Takes units of a kind from all stacks, the oldest first; refuses when there are too few.
void UseUp(Character& character, int kind, int units);
