#include "game/shop/monetization_enhance_item.h"

#include "game/core/localize_system.h"
#include "game/data/shop_records.h"
#include "game/shop/box_contents.h"
#include "game/shop/card_pool.h"
#include "game/texts/monetization_popup.h"

COMPONENT(MonetizationEnhanceItem, sizeMonetizationItem, sizeItemInBoxEnhance, imagesBg, paintsBg, background,
          ground, titleText, itemPreviewScrollView, itemRateInformationTemplate, listItemsInBox, rightContent,
          monetizationMaxSpacing, monetizationPaddingTop, monetizationLineHeight, monetizationPaddingLeft)

void MonetizationEnhanceItem::SetWidth(float width) {
    itemPreviewScrollView->size.x = sizeMonetizationItem.x = width;
}

Vec2 MonetizationEnhanceItem::GetSize() const {
    const Vec3 scale = object->LocalScale();
    return {sizeMonetizationItem.x * scale.x, sizeMonetizationItem.y * scale.y};
}

void MonetizationEnhanceItem::Bind(const Shared<OfferRecord>& item, float x, float y, int tier) {
    UpdateSpacing();
    shopItemData = item;
    ShowTier(tier);
    if (item->ItemsInBox.empty()) {
        const auto show = [this, item] {
            if (item == shopItemData) ShowItemsInBox();
        };
        RequestBoxContents(item, {this, show});
    }
    itemPreviewScrollView->anchoredPosition = {x, y};
    Refresh();
}

void MonetizationEnhanceItem::UpdateSpacing() {
    constexpr float widthOfThreeCells = 357;
    const float room = rightContent->LocalRect().width - widthOfThreeCells;
    itemSpacing = std::min(monetizationMaxSpacing, room * 0.25f);
    monetizationPaddingLeft = (room - 2 * itemSpacing) * 0.5f;
}

void MonetizationEnhanceItem::ShowTier(int tier) {
    constexpr TextKey titles[] = {StringKey::Basic_enhance, StringKey::Advance_enhance,
                                  StringKey::Super_enhance};
    if (tier < 0 || tier >= std::ssize(titles)) return;
    titleText->text = LocalizeSystem::GetText(titles[tier]);
    if (tier < std::ssize(imagesBg)) background->sprite = imagesBg[tier];
    if (tier < std::ssize(paintsBg)) ground->paint = paintsBg[tier];
}

void MonetizationEnhanceItem::Refresh() {
    UpdateDiscount();
    ShowPrice();
    ShowItemsInBox();
}

void MonetizationEnhanceItem::ShowItemsInBox() {
    constexpr int columns = 3;
    const auto& items = shopItemData->ItemsInBox;
    for (std::size_t i = 0; i < items.size(); ++i) {
        const int column = i % columns, row = i / columns;
        GetOrCreateItem(i, contentCells, itemRateInformationTemplate, listItemsInBox->object)
            ->Init(items[i], {})
            ->SetPosition(monetizationPaddingLeft + column * (sizeItemInBoxEnhance.x + itemSpacing),
                          -row * (monetizationLineHeight + monetizationPaddingTop));
    }
    HideFrom(items.size(), contentCells);
    object->SetActive(true);
}
