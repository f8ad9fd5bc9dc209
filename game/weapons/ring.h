/*
 * Declares a ring, an item that hangs on a finger point of its wearer.
 */
#pragma once

#include "engine/draw/mesh_renderer.h"
#include "game/weapons/character_item_in_gameplay.h"

class Ring : public CharacterItemInGameplay {
public:
    // Ring compares these with PK of the item to choose the hand.
    static constexpr int firstSlot = 11, secondSlot = 12;  // of the equipment

    void Initialize(const Ref<IPlayerInGameplay>& owner, const Shared<ItemRecord>& item, int index) override;
    void AttachToPoints(const Shared<ItemRecord>& item, const AvatarSockets& sockets) override;
    /// From level 15 on its material glows.
    void ShowEnhanceVfx(int enhanceLevel) override;

private:
    // It may be missing, and the glow is then left out.
    Ref<MeshRenderer> renderer;
};
