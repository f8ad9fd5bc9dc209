#pragma once

#include "engine/object/object.h"
#include "game/data/data3.h"

class IPlayerInGameplay;

/// Where an avatar carries things.
struct AvatarSockets {
    Ref<Object> leftHand, rightHand, wing, rightRing, leftRing;
};

/// Something that a character holds or wears.
class CharacterItemInGameplay : public Component {
public:
    /// Gives the item to a player of the match; the number is that of a weapon among the player's weapons.
    virtual void Initialize(const Ref<IPlayerInGameplay>& owner, const Shared<ItemRecord>& item, int index);
    /// Shows the item on an avatar outside a match.
    virtual void AttachToPoints(const Shared<ItemRecord>& item, const AvatarSockets& sockets);

    /// Lights up the effects of this level of enhancement.
    virtual void ShowEnhanceVfx(int enhanceLevel);
    void SetEnhanceVfxVisible(bool visible);

    /// It cannot shoot until the reload has ended.
    void MarkReloading() { IsReloading = true; }
    bool IsReloading = false;

    SubItemType subItemType = SubItemType::None;
    Shared<ItemRecord> Item;

protected:
    void HangOn(const Ref<Object>& socket);

    Ref<IPlayerInGameplay> owner;  // none outside a match

private:
    std::vector<Ref<Object>> vfxEnhances;
    std::vector<Ref<Object>> activeEnhanceVfx;
};
