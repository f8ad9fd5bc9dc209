/*
 * Sums up points and gold over the steps between two levels, where entry i of SPUC is the price in
 * points from level i to i + 1. Steps outside the table cost nothing.
 */
#include "rules/skill_prices.h"

SkillPrice PriceOfRaising(const RCD& settings, int fromLevel, int toLevel) {
    const auto& pointsByLevel = settings.SPUC;
    SkillPrice price;
    for (int level = std::max(fromLevel, 0); level < std::min<int>(toLevel, std::ssize(pointsByLevel));
         ++level) {
        price.points += pointsByLevel[level];
        // From level 1 to 3 at 3 points a step: 200 * 2 * 3 + 200 * 3 * 3 = 3000 gold.
        price.gold += std::int64_t(200) * (level + 1) * pointsByLevel[level];
    }
    return price;
}

SkillPrice PriceOfLowering(const RCD& settings, int fromLevel, int toLevel, int characterLevel) {
    // The levels change places, so lowering gives back exactly the points that raising took.
    const int points = PriceOfRaising(settings, toLevel, fromLevel).points;
    return {.points = points, .gold = std::int64_t(100) * points * characterLevel};
}
