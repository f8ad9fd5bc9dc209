#pragma once

#include "game/data/data3.h"

/// What rings, wings and gems give to whoever wears them.
struct EquipmentStats {
    int health = 0;
    int defence = 0;
    int healing = 0;
    int recovery = 0;
    int piercing = 0;

    /// Of all that is worn; other kinds of things give nothing.
    static EquipmentStats Of(const std::vector<Shared<ItemRecord>>& worn);
};
