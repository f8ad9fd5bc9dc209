#pragma once

#include "game/data/data2.h"

/// What the character owns of one tab.
std::vector<Shared<Data3>>& ItemsOf(Data2& hero, InventoryTab tab);

// What the server is told of the things that he wears.

/// Takes off what is used up, worn out or out of date and leaves out what nobody can carry. All stacks of a
/// kind become one, the oldest, whose TU counts them all.
std::vector<Shared<Data3>> TidyEquipment(std::vector<Shared<Data3>> worn);

/// Whether the same things lie in the same places.
bool IsSameEquipment(std::vector<Shared<Data3>> some, std::vector<Shared<Data3>> others);

std::vector<Shared<Data3>> WithoutGems(std::vector<Shared<Data3>> items);

/// After its time, as the server's clock says.
bool HasExpired(Data3& item);
/// It cannot be worn until it is repaired.
bool IsWornOut(const Data3& item);

/// What it costs to give it to the other characters of the account.
int ShareFee(const Data3& item);
