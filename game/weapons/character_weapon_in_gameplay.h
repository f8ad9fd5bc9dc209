#pragma once

#include "game/weapons/character_item_in_gameplay.h"

/// A weapon in somebody's hand.
class CharacterWeaponInGameplay : public CharacterItemInGameplay {
public:
    void AttachToPoints(const Shared<Data3>& item, const AvatarSockets& sockets) override;

    int weaponStyle = 0;  // how it is held

private:
    bool IsHeldLeft() const;
};
