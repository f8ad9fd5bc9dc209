#pragma once

#include "game/data/data2.h"
#include "game/data/data3.h"
#include "game/data/game_tables.h"

using ItemHealedNews = struct Respond51;

using SkillStats = OrderedMap<SkillStatKey, float>;

/// 0 when there is none.
float StatOf(const SkillStats& stats, SkillStatKey key);

/// What a skill does at the level that a character has learned; none when there is no such skill or level.
const SkillStats* StatsOf(const SkillRecord& skill);

/// The health after a heal, as it is sent. What the healed one wears may add some percent.
std::int16_t Healed(float health, float heal, int maxHealth, int percentMore = 0);

/// What the hero takes into his hand for a skill; None: he keeps what he holds.
SubItemType WeaponOf(SkillType skill);

/// How near the caster must stand whom a skill protects.
inline constexpr float shieldReach = 8;
inline constexpr float shieldSeconds = 10;
/// How near a snare and who dashes hurt others.
inline constexpr float snareReach = 8, dashReach = 1.3f;
int ShieldOf(const SkillStats& stats, int maxHealth);

/// What decides whether a skill reaches somebody.
struct Standing {
    int team = 0;
    bool isAlive = false;
    Vec3 position;
};

/// Those of the caster's team whom a skill reaches, himself first. The players are given as references of any
/// kind, some of which may be none.
template <class Player>
std::vector<Player*> AlliesNear(const auto& players, const Player& caster, float radius,
                                Standing (*standingOf)(const Player&)) {
    const auto center = standingOf(caster);
    std::vector<Player*> allies;
    for (const auto& player : players) {
        if (!player) continue;
        const auto ally = standingOf(*player);
        const bool isReached =
            ally.isAlive && ally.team == center.team && Length(ally.position - center.position) <= radius;
        if (isReached) allies.insert(&*player == &caster ? allies.begin() : allies.end(), &*player);
    }
    return allies;
}

/// For the health that somebody has given to his team, by a skill or a machine.
float PointsForHeal(int health, bool isBotHealed);

/// A machine that heals its team, and wears out by that and by shots.
struct HealMachine {
    HealMachine() = default;
    explicit HealMachine(const SkillStats& stats);

    /// What it gives to somebody.
    int Heal(float health, int maxHealth);
    void TakeDamage(int damage) { left = std::max(left - damage, 0); }

    int healthPerTick = 0;
    int left = 0;
};
inline constexpr float machineReach = 5;

/// A thing that is used up goes by the slot in which it is carried: a client that comes back no longer knows
/// of those that are gone. None: there is no such thing.
Shared<ItemRecord> FindCarried(const std::vector<Shared<ItemRecord>>& things, int slot);

/// What a thing that is used up heals: at once, and perhaps as much again and again.
struct ItemHeal {
    float health = 0;
    float delay = 0;
    int repeats = 0;
};
ItemHeal HealOf(const ItemRecord& item);
/// This thing also ends poison and weakness.
inline constexpr int antidote = 93;
/// What others are told of it.
ItemHealedNews HealNews(const std::string& player, const ItemRecord& item, int health);
