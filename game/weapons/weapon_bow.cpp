/*
 * Bends a bow string each frame and moves the next arrow with the drawing hand. SetRopeHeld is the
 * switch: loading turns it on and a shot turns it off, and LateUpdate reads it to choose between
 * the hand and the rest position that OnCreated has stored.
 */
#include "game/weapons/weapon_bow.h"

#include "game/match/player_in_gameplay.h"

COMPONENT(WeaponBow, arrowDemo, ropeCenter, ropeUpper, ropeLower)

void WeaponBow::OnCreated() { ropeRest = ropeCenter->LocalPosition(); }

void WeaponBow::Initialize(const Ref<IPlayerInGameplay>& owner, const Shared<ItemRecord>& item, int index) {
    Launcher::Initialize(owner, item, index);
    arrowDemoAnchor = owner->RightHandPoint;
    SetRopeHeld(true);
}

void WeaponBow::AttachToPoints(const Shared<ItemRecord>& item, const AvatarSockets& sockets) {
    Launcher::AttachToPoints(item, sockets);
    arrowDemoAnchor = sockets.rightHand;
    isRopeHeld = false;
}

void WeaponBow::SetRopeHeld(bool held) {
    isRopeHeld = held;
    arrowDemo->SetActive(held);
}

void WeaponBow::ShowShot() {
    Launcher::ShowShot();
    SetRopeHeld(false);
}

// The string is two straight lines that meet where it is drawn.
void WeaponBow::LateUpdate() {
    if (isRopeHeld && arrowDemoAnchor) {
        ropeCenter->SetPosition(arrowDemoAnchor->Position());
    } else {
        ropeCenter->SetLocalPosition(ropeRest);
    }
    for (const auto& half : {ropeUpper, ropeLower}) {
        const Vec3 way = ropeCenter->Position() - half->Position();
        half->SetRotation(Look(way));
        // Only the length is stretched, by a distance in local space, so that the scale of the bow
        // is not counted twice.
        half->SetLocalScale({1, 1, Length(ropeCenter->LocalPosition() - half->LocalPosition())});
    }
    if (!arrowDemoAnchor || !arrowDemo->IsActive()) return;
    arrowDemo->SetPosition(arrowDemoAnchor->Position());
    arrowDemo->SetRotation(arrowDemoAnchor->Rotation());
}
