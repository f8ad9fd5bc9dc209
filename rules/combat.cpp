/*
 * Works out hits in numbers: RollDamage rolls what a shot does, DamageThrough lowers that by
 * armour, and TakeDamage sets the rest against shield and health. The functions keep no state and
 * leave their arguments unchanged, so the caller hands each result on and stores the final health.
 * Kill points, rate of fire and the cost of falls are worked out here too.
 */
#include "rules/combat.h"

#include <cmath>

#include "engine/data/lookup.h"
#include "engine/data/random.h"
#include "game/data/weapon_kinds.h"
#include "rules/game_modes.h"

namespace {

constexpr float weakPointFactor = 1.3f;
constexpr float nearlyDead = 0.3f;  // share of the full health
constexpr float fullBlast = 1.5f;   // metres around a blast with its full damage

// In percent of the weapon's own value, rounded up.
int Bonus(const ItemRecord& weapon, const char* name, float value) {
    // A bonus of 5 on a value of 30 is 1.5 and becomes 2.
    return static_cast<int>(std::ceil(Lookup(weapon.EnhancePluses, name) / 100 * value));
}

// Runs in a straight line between start and end and stays level outside: Ramp(1, 0.5, 10, 20, 15)
// is 0.75. An empty range gives `from`, which also avoids dividing by zero.
float Ramp(float from, float to, float start, float end, float at) {
    if (at <= start || end <= start) return from;
    return at >= end ? to : from + (to - from) * (at - start) / (end - start);
}

// Drops the fraction at each call, so the order of factors can change the result by a point.
int Scaled(int damage, float factor) { return static_cast<int>(static_cast<float>(damage) * factor); }

}  // namespace

float DamageShareAt(const ItemRecord& weapon, float distance) {
    switch (KindOf(weapon.SubItemType).attack) {
        case Attack::Blast:
            return distance > weapon.DR ? 0 : Ramp(1, weapon.DD, fullBlast, weapon.DR, distance);
        case Attack::Blade:
            return 1;
        case Attack::Scope:  // the farther the better
            return Ramp(weapon.DD, 1, weapon.RS, weapon.RE, distance);
        default:
            return Ramp(1, weapon.DD, weapon.RS, weapon.RE, distance);
    }
}

Damage RollDamage(const ItemRecord& weapon, float distance, Cover cover, const Target& target,
                  float piercing) {
    const auto damage = static_cast<float>(weapon.DM);
    const int base = weapon.DM + Random::Between(-weapon.DF, weapon.DF) + Bonus(weapon, "DN", damage);
    Damage rolled{.amount = Scaled(base, DamageShareAt(weapon, distance))};
    if (cover != Cover::None) rolled.amount = Scaled(rolled.amount, behindCover);

    const bool pierces = KindOf(weapon.SubItemType).improvedBy == SkillType::Piercing;
    // The weapon's bonus is a percentage of its own rate, while piercing is added outright: 20
    // with a bonus of 50 and 5 learned is 20 + 10 + 5 = 35.
    const float critical =
        weapon.CR + static_cast<float>(Bonus(weapon, "CR", weapon.CR)) + (pierces ? piercing : 0);
    // Strictly greater, so a rate of 0 is never critical.
    rolled.isCritical = critical > static_cast<float>(Random::Between(0, 100));
    if (rolled.isCritical) rolled.amount = Scaled(rolled.amount, weapon.CDM);

    // Judged by the health before this hit.
    rolled.isOnWeakPoint = target.isWeakened || static_cast<float>(target.health) <=
                                                    nearlyDead * static_cast<float>(target.maxHealth);
    if (rolled.isOnWeakPoint) rolled.amount = Scaled(rolled.amount, weakPointFactor);
    return rolled;
}

int DamageThrough(int damage, const Target& target, int piercing) {
    constexpr float half = 400;  // armour that would take half of the damage; the best suits have a third
    // Piercing beyond the armour adds nothing. Armour 600 less piercing 200 leaves 400, which
    // turns 100 damage into 50.
    const auto armour = static_cast<float>(std::max(target.armour - piercing, 0));
    return target.isProtected ? 0 : Scaled(damage, half / (half + armour));
}

Outcome TakeDamage(const Target& target, int damage) {
    const int taken = std::max(damage - std::max(target.shield, 0), 0);
    // Whoever is already dead cannot be killed again, so one death counts once.
    if (target.health <= 0) return {.health = target.health};
    return {.health = std::max(target.health - taken, 0), .isKill = taken >= target.health};
}

KillPoints PointsForKill(GameMode mode, int streak) {
    if (GoalOf(mode) != Goal::Kills || mode == GameMode::PRACTICE) return {};
    // A streak of 2 brings 100 more, a longer one 50 for each further kill.
    return {.kill = 55, .streak = streak < 2 ? 0 : streak == 2 ? 100 : 50};
}

FireStats FireStatsOf(const ItemRecord& weapon) {
    const auto bonus = [&](const char* name) { return Lookup(weapon.EnhancePluses, name) / 100; };
    return {
        .interval = weapon.FS * (1 + bonus("FS")),
        .reload = weapon.CD * (1 + bonus("CD")),
        .magazine = weapon.OC + static_cast<int>(std::ceil(Lookup(weapon.EnhancePluses, "OC"))),
    };
}

// A fall of 4 metres costs nothing and one of 10 costs 240; below 4 the result is negative.
int FallDamage(int height) { return 40 * height - 160; }
