#pragma once

#include "game/data/item_icon_data.h"

/// What shows an item, by its ResourceAssetId. There always is one: unknown items look like -1.
const Shared<ItemIconData>& ItemLook(std::int64_t id);
