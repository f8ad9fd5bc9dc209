#include "game/shop/item_rate_information.h"

#include "game/common/number_text.h"
#include "game/data/data3.h"

COMPONENT(ItemRateInformation, itemPreview, itemInBox, itemNameBox, rateText, itemInGiftBox, itemNameGiftBox)

Ref<ItemRateInformation> ItemRateInformation::ShowItemRate(const Shared<ItemRecord>& item,
                                                           InventorySlotItem::Action onTap) {
    constexpr float always = 0.9999f;
    constexpr int floatDigits = 7, decimals = 5;
    itemPreview->Init(0, item, std::move(onTap), ItemInformationMode::Preview_Item);
    item->GetItemNameAndDescription();
    const bool isSure = item->RateInGachaBox >= always;
    itemInBox->SetActive(!isSure);
    itemInGiftBox->SetActive(isSure);
    (isSure ? itemNameGiftBox : itemNameBox)->text = item->ItemName;
    rateText->text = RoundedText(item->RateInGachaBox * 100, floatDigits, decimals) + "%";
    object->SetActive(true);
    return this;
}
