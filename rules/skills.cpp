/*
 * Turns the stats of skills and carried things into numbers for a match: heals, shields, points
 * and the news of them. StatOf gives 0 for a missing stat, and the formulas build on that, so an
 * incomplete record heals nothing instead of failing. Only HealMachine keeps a state, which
 * shrinks with each heal and shot.
 */
#include "rules/skills.h"

#include "engine/data/lookup.h"
#include "game/data/game_data.h"
#include "game/data/match_records.h"

static int Whole(float value) { return static_cast<int>(value); }

float StatOf(const SkillStats& stats, SkillStatKey key) { return Lookup(stats, key); }

// The level is the index into LevelInfo, so it is checked against both ends. The result points
// into GameData's own table and isn't the caller's to keep or free.
const SkillStats* StatsOf(const SkillRecord& skill) {
    const auto data = GameData::SkillData.find(skill.SID);
    const bool isKnown =
        data != GameData::SkillData.end() && skill.LV >= 0 && skill.LV < std::ssize(data->second->LevelInfo);
    return isKnown ? &data->second->LevelInfo[skill.LV].Stats : nullptr;
}

SubItemType WeaponOf(SkillType skill) {
    switch (skill) {
        case SkillType::Rain_Of_Arrow:
            return SubItemType::Bow;
        case SkillType::Spurt:
            return SubItemType::Knife;
        case SkillType::Transfer:
            return SubItemType::Shield;
        default:
            return SubItemType::None;
    }
}

// 50 health and a heal of 20 with 10 percent more give 72, or 60 if that is the maximum. Fractions
// are cut off.
std::int16_t Healed(float health, float heal, int maxHealth, int percentMore) {
    const float given = heal * static_cast<float>(100 + percentMore) / 100;
    return static_cast<std::int16_t>(std::clamp(health + given, 0.f, static_cast<float>(maxHealth)));
}

// Probability serves as the share of the full health here: 0.25 of 1000 makes a shield of 250.
int ShieldOf(const SkillStats& stats, int maxHealth) {
    return Whole(StatOf(stats, SkillStatKey::Probability) * static_cast<float>(maxHealth));
}

// 1200 health bring 18 points, or 9 for a bot. Small heals give fractions.
float PointsForHeal(int health, bool isBotHealed) {
    return static_cast<float>(health) * (isBotHealed ? 9 : 18) / 1200;
}

HealMachine::HealMachine(const SkillStats& stats)
    : healthPerTick(Whole(StatOf(stats, SkillStatKey::Hp_Recovery_Per_Time))),
      left(Whole(StatOf(stats, SkillStatKey::Total_Hp_Recovery))) {}

int HealMachine::Heal(float health, int maxHealth) {
    // With 20 per tick and 5 missing, it gives 5. The inner max keeps the upper bound from going
    // below 0 when the health is above its maximum.
    const int heal = std::clamp(healthPerTick, 0, std::max(maxHealth - Whole(health), 0));
    // The last heal isn't cut to what remains, so `left` can end below 0.
    left -= heal;
    return heal;
}

// PK counts from 1 and slots from 0: slot 0 holds the thing with PK 1.
Shared<ItemRecord> FindCarried(const std::vector<Shared<ItemRecord>>& things, int slot) {
    const auto found = std::ranges::find(things, slot + 1, [](const auto& thing) { return thing->PK; });
    return found == things.end() ? nullptr : *found;
}

ItemHeal HealOf(const ItemRecord& item) {
    const auto& stats = item.DataSkillAndItem;
    // A total is given at once and wins over the stats for repeated healing.
    if (stats.contains(SkillStatKey::Total_Hp_Recovery))
        return {.health = StatOf(stats, SkillStatKey::Total_Hp_Recovery)};
    const float delay = StatOf(stats, SkillStatKey::Delay_Time_Per_Recovery);
    return {
        .health = StatOf(stats, SkillStatKey::Hp_Recovery_Per_Time),
        .delay = delay,
        .repeats = delay > 0 ? Whole(StatOf(stats, SkillStatKey::Duration) / delay) : 0,
    };
}

ItemHealedNews HealNews(const std::string& player, const ItemRecord& item, int health) {
    // Kinds are sent as their distance from Region_Item, which itself is 0.
    const int kind = static_cast<int>(item.SubItemType) - static_cast<int>(SubItemType::Region_Item);
    return {.N = player,
            .ST = static_cast<std::int16_t>(kind),
            .SI = item.SIID,
            .HP = static_cast<std::int16_t>(health)};
}
