#pragma once

#include "game/data/room_records.h"
#include "rules/catalogue.h"

/// Bots for the room of a player, none with his name, all with weapons that players of his level have. When
/// he and they go to both teams by turns, the teams have the same classes.
std::vector<Shared<Respond27>> MakeBots(const Catalogue& catalogue, int count, const std::string& player,
                                        int playerClass, int level);

/// The equipment of a player of a room: "item|enhance experience|instance,..."
std::string EquipmentText(const std::vector<Shared<Data3>>& items, MainItemType type);
