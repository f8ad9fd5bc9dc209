#pragma once

#include "server/account.h"

class GameServer;
struct Data23;
struct Respond27;

// What the server keeps, as its clients read it.

inline constexpr std::int16_t slotsOfATab = 60;  // of the inventory

/// What its enhancement gives: "DN=10;CR=5".
std::string BonusesOf(const Item& item);

/// Weapons with those of the skins that are made for them.
Shared<Data3> ReplyOf(const Item& item, const std::vector<Data16>& skins = {});
Shared<Data1> ReplyOf(const OwnedAvatar& avatar);
Shared<Data2> ReplyOf(const Character& character);

/// Whom the others of a room see; he is in no team yet.
Shared<Respond27> RoomPlayerOf(const Character& character);

/// What he has reached in the last rankings of each period.
std::vector<Shared<Data23>> FormerPlaces(GameServer& server, const Character& character);

/// The items that are worn, with their combat values. All stacks of a kind count as one.
std::vector<Shared<Data3>> Worn(const Character& character);

bool HasWeapon(const Character& character);

int LevelOf(const Character& character);

/// At the start of a life.
std::int16_t HealthOf(const Character& character);

/// What all clients may know of kinds of items.
Shared<Data3> InformationOf(const Data3& kind);
