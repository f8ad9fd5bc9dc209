#include "game/shop/item_in_box_enhance.h"

#include "game/data/data3.h"

COMPONENT(ItemInBoxEnhance, itemPreview, rectTransform)

Ref<ItemInBoxEnhance> ItemInBoxEnhance::Init(const Shared<ItemRecord>& item,
                                             InventorySlotItem::Action onTap) {
    itemPreview->Init(0, item, std::move(onTap), ItemInformationMode::Preview_Item);
    item->GetItemNameAndDescription();
    object->SetActive(true);
    return this;
}

Ref<ItemInBoxEnhance> ItemInBoxEnhance::SetPosition(float x, float y) {
    rectTransform->anchoredPosition = {x, y};
    return this;
}
