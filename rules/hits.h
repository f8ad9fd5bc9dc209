#pragma once

#include <functional>

#include "game/data/data3.h"
#include "rules/combat.h"

using PlayerHitNews = struct Respond37;

/// Whoever hits somebody, as far as that changes what his hits do.
struct Attacker {
    Shared<ItemRecord> weapon;       // that has hit, or that he holds while a skill hits
    Shared<ItemRecord> spurtWeapon;  // that he held when his last spurt began
    int piercing = 0;                // of what he wears
    std::function<float(SkillType, SkillStatKey)> learned;  // 0 when he has not
};

/// What a shot or a blow does besides its damage.
struct HitEffects {
    bool isPoisoning = false;
    bool isWeakening = false;
};

// They write into a hit on an enemy what it does, before shields. The weapon's bonuses must have been read.

HitEffects ResolveWeaponHit(PlayerHitNews& hit, const Attacker& attacker, float distance,
                            const Target& target);
void ResolveSkillHit(PlayerHitNews& hit, const Attacker& attacker, const Target& target);
