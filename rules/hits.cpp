/*
 * Completes the record of a hit, whose kind F is already set, with its source SI and its damage D.
 * Weapon hits are rolled with chance and distance, skill hits have amounts that depend on their
 * kind, and both then pass through armour. The health and shield of the target are left to the
 * caller.
 */
#include "rules/hits.h"

#include "engine/data/random.h"
#include "game/data/match_records.h"
#include "game/data/weapon_kinds.h"

namespace {

/// Shots of some weapons weaken those whom they hit, with the chance in percent that the shooter has learned.
bool IsWeakening(const ItemRecord& weapon, float chance) {
    // The kind is tested first, so other weapons cost no roll. A chance of 0 never succeeds.
    return KindOf(weapon.SubItemType).improvedBy == SkillType::Weaken_Point &&
           static_cast<float>(Random::Between(0, 100)) < chance;
}

}  // namespace

HitEffects ResolveWeaponHit(PlayerHitNews& hit, const Attacker& attacker, float distance,
                            const Target& target) {
    const auto& weapon = *attacker.weapon;
    const auto damage =
        RollDamage(weapon, distance, CoverIn(hit.F), target,
                   attacker.learned(SkillType::Piercing, SkillStatKey::Critical_Rate_Increase));
    hit.SI = weapon.ResourceAssetId;
    hit.D = DamageThrough(damage.amount, target, attacker.piercing);
    hit.C = damage.isCritical;
    hit.V = damage.isOnWeakPoint;
    // D is already 0 here; this also keeps poison and weakening from the protected.
    if (target.isProtected) return {};
    // Weakening needs a target without shield that is not yet on its weak point; poison depends on
    // the kind of hit alone.
    return {
        .isPoisoning = hit.F == HitKind::BySpurt,
        .isWeakening =
            !damage.isOnWeakPoint && target.shield == 0 &&
            IsWeakening(weapon, attacker.learned(SkillType::Weaken_Point, SkillStatKey::Probability)),
    };
}

void ResolveSkillHit(PlayerHitNews& hit, const Attacker& attacker, const Target& target) {
    const auto kind = hit.F;
    if (kind == HitKind::ByDash && attacker.weapon) {
        hit.SI = attacker.weapon->ResourceAssetId;
        hit.D = attacker.weapon->DM;
    } else if (kind == HitKind::ByBite && attacker.spurtWeapon) {
        const float percent = attacker.learned(SkillType::Poison, SkillStatKey::Energy_Percent);
        hit.SI = attacker.spurtWeapon->ResourceAssetId;
        // A weapon with DM 200 at 50 percent gives 100.
        hit.D = static_cast<int>(static_cast<float>(attacker.spurtWeapon->DM) * (percent / 100));
    } else if (IsOfSnare(kind)) {  // whoever stands beside or behind something gets less
        const float energy = attacker.learned(SkillType::Snare, SkillStatKey::Energy);
        // A skill is written as its negated number, where other hits have a weapon's asset id.
        hit.SI = -static_cast<int>(SkillType::Snare);
        // Energy 200 does 200 directly, but 60 beside or behind something.
        hit.D = static_cast<int>(kind == HitKind::BySnare ? energy : energy * behindCover);
    }
    hit.D = DamageThrough(hit.D, target, attacker.piercing);
}
