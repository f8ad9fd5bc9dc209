#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/inventory/inventory_slot_item.h"

/// Where a gem lies: worn by the hero, or to be combined with others.
ENUM(GemSlotKind, Socket_Slot, Combine_Slot)

/// A socket for a gem: inventory/GemSocketItem.
class GemSocketItem : public Component {
public:
    using Action = Callback<SlotActionType, Ref<GemSocketItem>>;

    void Init(int index, GemSlotKind kind, const Shared<ItemRecord>& gem, Action onAction);
    void SetItem(const Shared<ItemRecord>& gem);
    /// After its gem or the level of the hero has changed.
    void Refresh();
    void Select();
    void Deselect();
    void Click_SelectGemSlot();
    void Click_RemoveGem();

    int SocketIndex = 0;
    Shared<ItemRecord> Gem;

private:
    /// The level that opens it.
    int LevelNeeded() const;

    Ref<Image> icon;
    Shared<Texture> lockSprite;
    Ref<Object> socketSlotVfx;
    Ref<Object> removeButton;
    Ref<Object> lockLevel;  // says which level opens it
    Ref<Text> lockLevelText;

    Action onAction;
    GemSlotKind slotKind = GemSlotKind::Socket_Slot;
    bool isLocked = false;
};
