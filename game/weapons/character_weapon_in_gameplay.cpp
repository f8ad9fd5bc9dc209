#include "game/weapons/character_weapon_in_gameplay.h"

COMPONENT(CharacterWeaponInGameplay, weaponStyle)

void CharacterWeaponInGameplay::AttachToPoints(const Shared<Data3>& item, const AvatarSockets& sockets) {
    CharacterItemInGameplay::AttachToPoints(item, sockets);
    HangOn(IsHeldLeft() ? sockets.leftHand : sockets.rightHand);
}

bool CharacterWeaponInGameplay::IsHeldLeft() const {
    return subItemType == SubItemType::Shield || subItemType == SubItemType::Bow ||
           (subItemType == SubItemType::Machinegun && weaponStyle >= 1);
}
