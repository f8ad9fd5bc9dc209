/*
 * Finds the look of an item by id, then by -1, and otherwise returns one shared empty entry.
 */
#include "game/data/item_look.h"

#include "game/data/game_data.h"

const Shared<ItemIconData>& ItemLook(std::int64_t id) {
    static const auto nothing = Share<ItemIconData>();  // before the tables are there
    for (const auto key : {id, std::int64_t(-1)}) {
        const auto found = GameData::ItemIconDatas.find(key);
        // An entry that holds null counts as missing.
        if (found != GameData::ItemIconDatas.end() && found->second) return found->second;
    }
    return nothing;
}
