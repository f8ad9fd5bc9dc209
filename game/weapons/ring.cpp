/*
 * Hangs a ring on the right or left hand by its equipment slot and switches the glow of its
 * material by level.
 */
#include "game/weapons/ring.h"

#include "game/match/player_in_gameplay.h"

COMPONENT(Ring, renderer)

void Ring::Initialize(const Ref<IPlayerInGameplay>& owner, const Shared<ItemRecord>& item, int index) {
    CharacterItemInGameplay::Initialize(owner, item, index);
    // Slot 11 goes to the right hand and any other to the left.
    if (item) HangOn(item->PK == firstSlot ? owner->RightRingPoint : owner->LeftRingPoint);
}

void Ring::AttachToPoints(const Shared<ItemRecord>& item, const AvatarSockets& sockets) {
    CharacterItemInGameplay::AttachToPoints(item, sockets);
    // Here 12 is the one tested, so any other slot goes to the right hand.
    if (item) HangOn(item->PK == secondSlot ? sockets.leftRing : sockets.rightRing);
}

void Ring::ShowEnhanceVfx(int enhanceLevel) {
    constexpr int glowingLevel = 15;
    CharacterItemInGameplay::ShowEnhanceVfx(enhanceLevel);
    if (!renderer || renderer->Materials().empty() || !renderer->Materials()[0]->Has("_Level_15")) return;
    // A copy, so that other rings with the same material keep their own glow.
    const auto own = Share(Material(*renderer->Materials()[0]));
    own->Set("_Level_15", enhanceLevel >= glowingLevel ? 1.f : 0.f);
    renderer->SetMaterial(own);
}
