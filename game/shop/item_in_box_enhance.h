#pragma once

#include "engine/canvas/rect_transform.h"
#include "game/inventory/inventory_slot_item.h"

/// One thing in a pack of supplies.
class ItemInBoxEnhance : public Component {
public:
    Ref<ItemInBoxEnhance> Init(const Shared<ItemRecord>& item, InventorySlotItem::Action onTap);
    Ref<ItemInBoxEnhance> SetPosition(float x, float y);

private:
    Ref<InventorySlotItem> itemPreview;
    Ref<RectTransform> rectTransform;
};
