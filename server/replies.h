#pragma once

#include "server/account.h"

class GameServer;
using AchievementRecord = struct Data23;
using RoomPlayerRecord = struct Respond27;

// What the server keeps, as its clients read it.

inline constexpr std::int16_t slotsOfATab = 60;  // of the inventory

/// What its enhancement gives: "DN=10;CR=5".
std::string BonusesOf(const Item& item);

/// Weapons with those of the skins that are made for them.
Shared<ItemRecord> ReplyOf(const Item& item, const std::vector<WeaponSkinRecord>& skins = {});
Shared<AvatarRecord> ReplyOf(const OwnedAvatar& avatar);
Shared<CharacterRecord> ReplyOf(const Character& character);

/// Whom the others of a room see; he is in no team yet.
Shared<RoomPlayerRecord> RoomPlayerOf(const Character& character);

/// What he has reached in the last rankings of each period.
std::vector<Shared<AchievementRecord>> FormerPlaces(GameServer& server, const Character& character);

/// The items that are worn, with their combat values. All stacks of a kind count as one.
std::vector<Shared<ItemRecord>> Worn(const Character& character);

bool HasWeapon(const Character& character);

int LevelOf(const Character& character);

/// At the start of a life.
std::int16_t HealthOf(const Character& character);

/// What all clients may know of kinds of items.
Shared<ItemRecord> InformationOf(const ItemRecord& kind);
