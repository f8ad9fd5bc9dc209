#pragma once

#include "game/data/rcd.h"

/// What other levels of a skill cost.
struct SkillPrice {
    int points = 0;  // of the character's; they come back with a lower level
    std::int64_t gold = 0;
};
SkillPrice PriceOfRaising(const RCD& settings, int fromLevel, int toLevel);
SkillPrice PriceOfLowering(const RCD& settings, int fromLevel, int toLevel, int characterLevel);
