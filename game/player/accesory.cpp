/*
 * Passes the wearer's character, weapon and weapon style to the accessory's own animator, as long
 * as the accessory is active.
 */
#include "game/player/accesory.h"

COMPONENT(Accesory, animatorController)

void Accesory::SetAnimatorParameters(int characterId, SubItemType weapon, int weaponStyle) {
    if (!object->IsActive()) return;
    animatorController->Set("Character_ID", static_cast<float>(characterId));
    // The animator counts from 20000, so a weapon value of 20003 arrives as 3.
    animatorController->Set("Weapon_ID", static_cast<float>(static_cast<int>(weapon) - 20000));
    animatorController->Set("Weapon_Style", static_cast<float>(weaponStyle));
}
