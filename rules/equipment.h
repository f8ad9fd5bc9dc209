#pragma once

#include "game/data/data3.h"

// Where a character wears things, as in ItemRecord::PK. Gems lie in sockets instead.
inline constexpr int lastHandPlace = 8, armorPlace = 9, wingPlace = 10, firstRingPlace = 11,
                     lastRingPlace = 12;

// What hands can carry: weapons, and all together with the things that are used up.
inline constexpr int mostWeapons = 3, mostInHands = 6;

/// First aid, food and the like.
bool IsUsedInMatches(const ItemRecord& item);

/// Whether things of this type are worn at a place at all.
bool FitsPlace(const ItemRecord& item, int place);

/// Whether the other characters of an account may have it.
bool IsShareable(const ItemRecord& item);

/// Whether it can be turned into gold; the simplest weapons are for everyone.
bool IsSellable(const ItemRecord& item);
