#pragma once

#include "rules/catalogue.h"

struct RCD;
using RoomPlayerRecord = struct Respond27;
using RoomRecord = struct Respond29;

/// The same kind of thing in the grade that players of the level have.
Shared<ItemRecord> OfLevel(const Catalogue& catalogue, const Shared<ItemRecord>& kind, int level);

/// The room of a match of one player and otherwise bots, none with his name, all with weapons that players of
/// his level have. He is its host and in this team; both teams have the same classes.
RoomRecord MakeBotRoom(const Catalogue& catalogue, const RCD& settings,
                       const Shared<RoomPlayerRecord>& player, int level, GameMode mode, int team);

/// The equipment of a player of a room: "item|enhance experience|instance,..."
std::string EquipmentText(const std::vector<Shared<ItemRecord>>& items, MainItemType type);
