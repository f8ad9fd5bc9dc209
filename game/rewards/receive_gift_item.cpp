/*
 * Fills one tile with a received thing and switches it on. An avatar gets its own block with a
 * picture and a grade mark; other things share a block with name, icon and amount. Currency picks
 * its heap and sign by amount, and the rest take their icon from the look table and their amount
 * from the unit type.
 */
#include "game/rewards/receive_gift_item.h"

#include "game/common/common_utils.h"
#include "game/core/price_text.h"
#include "game/data/game_data.h"
#include "game/data/item_look.h"
#include "game/rewards/currency_heap.h"

COMPONENT(ReceiveGiftItem, background, avatar, avatarIcon, avatarTitle, otherItem, itemNameText,
          itemAmountText, itemIcon, goldSprites, gemSprites)

Ref<ReceiveGiftItem> ReceiveGiftItem::SetData(const Shared<ItemRecord>& item) {
    background->SetGrade(item->G);
    const bool isAvatar = item->MainItemType == MainItemType::Avatar;
    avatar->SetActive(isAvatar);
    otherItem->SetActive(!isAvatar);
    isAvatar ? SetAvatar(*item) : SetItem(*item);
    object->SetActive(true);
    return this;
}

void ReceiveGiftItem::SetAvatar(const ItemRecord& item) {
    avatarTitle->SetGrade(item.G);
    avatarIcon->Show(item.ResourceAssetId);
}

// The record is not const because fetching the name fills it in, so that call has to come before
// ItemName is read.
void ReceiveGiftItem::SetItem(ItemRecord& item) {
    item.GetItemNameAndDescription();
    itemNameText->text = item.ItemName;
    switch (item.SubItemType) {
        case SubItemType::Gem_Currency:
            itemIcon->sprite = CurrencyHeap(gemSprites, GameData::GemIconIndexByAmount, item.UN);
            itemAmountText->text = PriceText::gem + CommonUtils::FormatNumber(item.UN);
            break;
        case SubItemType::Gold_Currency:
            itemIcon->sprite = CurrencyHeap(goldSprites, GameData::GoldIconIndexByAmount, item.UN);
            itemAmountText->text = PriceText::gold + CommonUtils::FormatNumber(item.UN);
            break;
        default:
            itemIcon->sprite = Texture::Load(ItemLook(item.ResourceAssetId)->ItemIcon);
            itemAmountText->text = AmountOf(item);
    }
}

// A thing that expires without an end date in ED counts UN as seconds. With a date, the time left
// has to be updated before it is read. What wears out shows "x1" whatever UN holds.
std::string ReceiveGiftItem::AmountOf(ItemRecord& item) {
    switch (static_cast<UnitType>(item.UT)) {
        case UnitType::Expires:
            if (item.ED.empty()) return CommonUtils::FormatSecondsLeft(item.UN, true);
            item.UpdateExpiredDayRemain();
            return CommonUtils::FormatTimeLeft(item.ExpiredDayRemain, true);
        case UnitType::Counted:
            return CommonUtils::FormatNumber(item.UN);
        case UnitType::WearsOut:
            return "x1";
        default:
            return std::to_string(item.UN);
    }
}
