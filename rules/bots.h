#pragma once

#include "game/data/room_records.h"
#include "rules/catalogue.h"

/// Bots for a room, none with this name, all with weapons that players of this level have.
std::vector<Shared<Respond27>> MakeBots(const Catalogue& catalogue, int count, const std::string& player,
                                        int level);

/// The equipment of a player of a room: "item|enhance experience|instance,..."
std::string EquipmentText(const std::vector<Shared<Data3>>& items, MainItemType type);
