#pragma once

#include "game/data/data2.h"

/// What the character owns of one tab.
std::vector<Shared<ItemRecord>>& ItemsOf(CharacterRecord& hero, InventoryTab tab);

// What the server is told of the things that he wears.

/// Takes off what is used up, worn out or out of date and leaves out what nobody can carry. All stacks of a
/// kind become one, the oldest, whose TU counts them all.
std::vector<Shared<ItemRecord>> TidyEquipment(std::vector<Shared<ItemRecord>> worn);

/// Whether the same things lie in the same places.
bool IsSameEquipment(std::vector<Shared<ItemRecord>> some, std::vector<Shared<ItemRecord>> others);

std::vector<Shared<ItemRecord>> WithoutGems(std::vector<Shared<ItemRecord>> items);

/// After its time, as the server's clock says.
bool HasExpired(ItemRecord& item);
/// It cannot be worn until it is repaired.
bool IsWornOut(const ItemRecord& item);

/// What it costs to give it to the other characters of the account.
int ShareFee(const ItemRecord& item);
