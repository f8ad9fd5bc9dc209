#pragma once

#include "game/data/data3.h"

/// Asks for what is not known yet of an item, such as its combat values, and writes it into the item. Calls
/// back whether that has succeeded, maybe at once.
void LoadItemDetails(const Shared<ItemRecord>& item, Callback<bool> done);
