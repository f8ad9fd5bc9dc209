/*
 * Keeps the stick in the right hand by copying the hand's place and rotation each frame, whichever
 * of the two setup methods has named the hand.
 */
#include "game/weapons/weapon_shield.h"

#include "game/match/player_in_gameplay.h"

COMPONENT(WeaponShield, stick, shield)

void WeaponShield::Initialize(const Ref<IPlayerInGameplay>& owner, const Shared<ItemRecord>& item,
                              int index) {
    MeleeWeapon::Initialize(owner, item, index);
    followTarget = owner->RightHandPoint;
}

void WeaponShield::AttachToPoints(const Shared<ItemRecord>& item, const AvatarSockets& sockets) {
    MeleeWeapon::AttachToPoints(item, sockets);
    followTarget = sockets.rightHand;
}

void WeaponShield::LateUpdate() {
    // Neither setup has given a hand yet.
    if (!followTarget) return;
    stick->SetPosition(followTarget->Position());
    stick->SetRotation(followTarget->Rotation());
}
