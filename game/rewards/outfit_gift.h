#pragma once

#include "game/data/data3.h"

/// An outfit as the player's hero gets it: hers or his.
int LookForHero(int outfit);

/// What a table calls the outfit, as the reveal shows it.
Shared<ItemRecord> OutfitGift(ItemRecord outfit);
