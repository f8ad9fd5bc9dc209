#pragma once

#include "engine/object/object.h"
#include "game/data/data3.h"

/// Where an avatar carries things.
struct AvatarSockets {
    Ref<Object> leftHand, rightHand, wing, rightRing, leftRing;
};

/// Something that a character holds or wears.
class CharacterItemInGameplay : public Component {
public:
    /// Shows the item on an avatar outside a match.
    virtual void AttachToPoints(const Shared<Data3>& item, const AvatarSockets& sockets);
    /// Lights up the effects of this level of enhancement.
    void ShowEnhanceVfx(int enhanceLevel);
    void SetEnhanceVfxVisible(bool visible);

    SubItemType subItemType = SubItemType::None;
    Shared<Data3> Item;

protected:
    void HangOn(const Ref<Object>& socket);

private:
    std::vector<Ref<Object>> vfxEnhances;
    std::vector<Ref<Object>> activeEnhanceVfx;
};

class Ring : public CharacterItemInGameplay {
public:
    static constexpr int secondSlot = 12;  // of the equipment

    void AttachToPoints(const Shared<Data3>& item, const AvatarSockets& sockets) override;
};

class Wing : public CharacterItemInGameplay {
public:
    void AttachToPoints(const Shared<Data3>& item, const AvatarSockets& sockets) override;

    bool isHeadPoint = false;  // worn on the head
};
