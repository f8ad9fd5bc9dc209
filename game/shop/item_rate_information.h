#pragma once

#include "game/inventory/inventory_slot_item.h"

/// A row of what a box may hold: the thing and its chance, or a thing that is always in it.
class ItemRateInformation : public Component {
public:
    Ref<ItemRateInformation> ShowItemRate(const Shared<ItemRecord>& item, InventorySlotItem::Action onTap);

private:
    Ref<InventorySlotItem> itemPreview;
    Ref<Object> itemInBox;
    Ref<Text> itemNameBox;
    Ref<Text> rateText;
    Ref<Object> itemInGiftBox;
    Ref<Text> itemNameGiftBox;
};
