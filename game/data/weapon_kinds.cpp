/*
 * Holds the fixed table of what kinds of weapons have in common, and finds an entry by its kind.
 * WeaponKinds gives a view of the whole table; KindOf searches that view and answers with a
 * reference, to a neutral entry if nothing fits. Table and neutral entry are static, so views and
 * references stay valid until the program ends.
 */
#include "game/data/weapon_kinds.h"

std::span<const WeaponKind> WeaponKinds() {
    using enum SubItemType;
    using enum ClassType;
    using enum GameEvent;
    // Built at the first call. The fields must be named in the order in which WeaponKind declares
    // them, and what is left out keeps its default there: Grenade names no user, so every class
    // may use it, and Knife has a lowAmmo of 0. walkShare and sharedReload point to members of RCD
    // instead of holding numbers, so SharedReload(settings) for Rpg reads settings.RART at that
    // moment, and for Smg gives 0.
    static const WeaponKind kinds[] = {
        {.type = SMG,
         .user = Guardian,
         .attack = Attack::Gun,
         .quest = Daily_Quest_Kill_By_Smg,
         .improvedBy = SkillType::Weaken_Point,
         .isMain = true,
         .lowAmmo = 9},
        {.type = Sniper,
         .user = Assassin,
         .attack = Attack::Scope,
         .quest = Daily_Quest_Kill_By_Sniper,
         .improvedBy = SkillType::Piercing,
         .isMain = true,
         .lowAmmo = 3},
        {.type = Machinegun,
         .user = Gunner,
         .attack = Attack::Gun,
         .quest = Daily_Quest_Kill_By_Mg,
         .improvedBy = SkillType::Heavy,
         .isMain = true,
         .lowAmmo = 21,
         .botError = 1.25f},
        {.type = Shotgun,
         .user = Guardian,
         .attack = Attack::Gun,
         .quest = Daily_Quest_Kill_By_Shortgun,
         .improvedBy = SkillType::Weaken_Point,
         .isForNearTargets = true,
         .lowAmmo = 3},
        {.type = Pistol,
         .user = Assassin,
         .attack = Attack::Gun,
         .quest = Daily_Quest_Kill_By_Pistol,
         .improvedBy = SkillType::Piercing,
         .lowAmmo = 3},
        {.type = Knife,
         .user = Assassin,
         .attack = Attack::Blade,
         .quest = Daily_Quest_Kill_By_Knife,
         .walkShare = &RCD::SRWRASK},
        {.type = Shield,
         .user = Gunner,
         .attack = Attack::Blade,
         .quest = Daily_Quest_Kill_By_Shield,
         .walkShare = &RCD::SRWRASS},
        {.type = Grenade,
         .attack = Attack::Blast,
         .quest = Daily_Quest_Kill_By_Grenade,
         .isThrown = true,
         .sharedReload = &RCD::GART},
        {.type = Rpg,
         .user = Gunner,
         .attack = Attack::Blast,
         .quest = Daily_Quest_Kill_By_Rpg,
         .sharedReload = &RCD::RART},
        {.type = Bow,
         .user = Guardian,
         .attack = Attack::Blast,
         .quest = Daily_Quest_Kill_By_Bow,
         .isDrawn = true,
         .sharedReload = &RCD::BART},
        // There are none yet.
        {.type = Grenade_Launcher, .user = Bio, .attack = Attack::Blast},
        {.type = Sprayer, .user = Bio},
        {.type = Crossbow, .user = Bio},
    };
    // A span owns nothing; with a table that was not static it would dangle here.
    return kinds;
}

const WeaponKind& KindOf(SubItemType type) {
    static const WeaponKind none;
    const auto kinds = WeaponKinds();
    // Compares one entry after the other; if a kind were listed twice, the first entry would
    // count.
    const auto found = std::ranges::find(kinds, type, &WeaponKind::type);
    return found == kinds.end() ? none : *found;
}
