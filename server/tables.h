#pragma once

#include "game/data/game_data.h"
#include "game/data/rcd.h"
#include "rules/catalogue.h"

// What holds for all players, besides the tables of GameData.

/// Fills these and the tables of GameData. Throws with file and line of a mistake.
void LoadTables();

const Catalogue& Tables();

/// One gift of a code that players can enter.
struct GiftCodeRow {
    std::string Code;
    int Kind = 0;
    int Units = 1;
    bool IsForOne = false;  // only the first player who enters it gets it
};
const std::vector<Shared<GiftCodeRow>>& GiftCodes();

/// The settings that the clients get too.
const RCD& Settings();

/// None when there is no such item.
const ItemRecord* FindItem(int kind);
/// Throws when there is no such item.
const ItemRecord& ItemOf(int kind);
