#include "game/data/weapon_kinds.h"

const WeaponKind& KindOf(SubItemType type) {
    using enum SubItemType;
    using enum ClassType;
    using enum GameEvent;
    // Its class, attack, quest, low ammunition, whether it is the main weapon, and the shared reload.
    static const WeaponKind kinds[] = {
        {SMG, Guardian, Attack::Gun, Daily_Quest_Kill_By_Smg, 9, true},
        {Sniper, Assassin, Attack::Scope, Daily_Quest_Kill_By_Sniper, 3, true},
        {Machinegun, Gunner, Attack::Gun, Daily_Quest_Kill_By_Mg, 21, true},
        {Shotgun, Guardian, Attack::Gun, Daily_Quest_Kill_By_Shortgun, 3},
        {Pistol, Assassin, Attack::Gun, Daily_Quest_Kill_By_Pistol, 3},
        {Knife, Assassin, Attack::Blade, Daily_Quest_Kill_By_Knife},
        {Shield, Gunner, Attack::Blade, Daily_Quest_Kill_By_Shield},
        {Grenade, All, Attack::Blast, Daily_Quest_Kill_By_Grenade, 0, false, &RCD::GART},
        {Rpg, Gunner, Attack::Blast, Daily_Quest_Kill_By_Rpg, 0, false, &RCD::RART},
        {Bow, Guardian, Attack::Blast, Daily_Quest_Kill_By_Bow, 0, false, &RCD::BART},
        // There are none yet.
        {Grenade_Launcher, Bio, Attack::Blast},
        {Sprayer, Bio},
        {Crossbow, Bio},
    };
    static const WeaponKind none;
    const auto found = std::ranges::find(kinds, type, &WeaponKind::type);
    return found == std::end(kinds) ? none : *found;
}
