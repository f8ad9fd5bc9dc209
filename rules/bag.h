#pragma once

#include "game/data/data3.h"

/// A thing in the bag and where it lies, from 1 on.
struct BagPlace {
    std::int64_t thing = 0;
    int* place = nullptr;
};

/// The things of one tab lie one behind the other, each at a place of its own: gaps close, and of two at one
/// place the newer one makes room. Whoever adds things or takes them away asks this, the server and the game
/// alike, so that both know where everything lies without telling each other.
void CloseGaps(std::vector<BagPlace> things);
void CloseGaps(const std::vector<Shared<ItemRecord>>& items);
