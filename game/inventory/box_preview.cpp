/*
 * Lists what a shop box holds, either as one list or split into tabs by item type. Show draws at
 * once when the contents are known and otherwise requests them and draws when they arrive. Both
 * ways meet in ShowContents, which picks the layout, and FillRows builds the rows for either one
 * from the current offer.
 */
#include "game/inventory/box_preview.h"

#include "game/data/shop_records.h"
#include "game/shop/box_contents.h"
#include "game/shop/card_pool.h"

COMPONENT(BoxPreview, previewItemInGiftBox, listItemsInBox, previewItemInGachaBox, tabGroup, tabTitles,
          scrollRect, itemRateInformationTemplate)

namespace {

// The position is the tab index, so the order must match tabTitles and the tabs in tabGroup, and
// there may be no more titles than entries here.
constexpr MainItemType tabTypes[] = {MainItemType::Weapons,     MainItemType::Rings,   MainItemType::Wings,
                                     MainItemType::Gems,        MainItemType::Items,   MainItemType::Avatar,
                                     MainItemType::SkinTexture, MainItemType::Currency};

// The limit lies just under 0.00001, so a rate of 0.00001 passes despite float rounding, while 0
// does not.
bool CanBeHad(const ItemRecord& item) { return item.RateInGachaBox >= 0.0000099f; }

}  // namespace

bool BoxPreview::IsFor(const OfferRecord& offer) {
    return IsBox(offer) || offer.Information->SubItemType == SubItemType::Gift_Box;
}

void BoxPreview::Hide() {
    previewItemInGiftBox->SetActive(false);
    previewItemInGachaBox->SetActive(false);
}

void BoxPreview::Show(const Shared<OfferRecord>& offer, Ref<Object> buyButton) {
    shopItemData = offer;
    const bool isKnown = !offer->ItemsInBox.empty();
    // A crate can be bought while its contents are still loading; any other box gets its button
    // when they arrive.
    buyButton->SetActive(isKnown || IsBox(*offer));
    if (!isKnown) {
        const auto show = [this, offer, buyButton] {
            // The answer may come after another offer was opened; it must not fill that one's list
            // or show its button.
            if (offer != shopItemData) return;
            buyButton->SetActive(true);
            ShowContents();
        };
        RequestBoxContents(offer, {this, show});
    }
    if (IsBox(*offer)) {
        tabGroup->object->SetActive(isKnown);  // else they would still change places
        tabGroup->SetListeners({this, &BoxPreview::ShowGachaTab});
        tabGroup->SelectTab(0, true);
    }
    if (isKnown) ShowContents();
}

void BoxPreview::ShowContents() {
    if (!IsBox(*shopItemData)) return FillGiftRows();
    ShowGachaTabTitles();
    ShowGachaTab(currentTab);
}

void BoxPreview::FillGiftRows() {
    previewItemInGiftBox->SetActive(true);
    FillRows(giftRows, listItemsInBox, CanBeHad);
}

void BoxPreview::ShowGachaTabTitles() {
    tabGroup->object->SetActive(true);
    for (std::size_t i = 0; i < tabTitles.size(); ++i) {
        const auto isOfType = [type = tabTypes[i]](const auto& item) { return item->MainItemType == type; };
        // The Items tab stays even when the box has nothing of that type; the others need at least
        // one match.
        tabTitles[i]->SetActive(tabTypes[i] == MainItemType::Items ||
                                std::ranges::any_of(shopItemData->ItemsInBox, isOfType));
    }
}

void BoxPreview::ShowGachaTab(int index) {
    currentTab = index;
    previewItemInGachaBox->SetActive(true);
    FillRows(gachaRows, scrollRect->content, [type = tabTypes[index]](const ItemRecord& item) {
        return item.MainItemType == type && CanBeHad(item);
    });
}

// Rows are reused between fills. If the last fill used 5 rows and 3 items pass now, rows 0 to 2
// are filled again and rows 3 and 4 are hidden.
template <class Filter>
void BoxPreview::FillRows(std::vector<Ref<ItemRateInformation>>& rows, const Ref<RectTransform>& list,
                          Filter isShown) {
    std::size_t count = 0;
    for (const auto& item : shopItemData->ItemsInBox) {
        if (isShown(*item))
            GetOrCreateItem(count++, rows, itemRateInformationTemplate, Ref<Object>(list->object))
                ->ShowItemRate(item, {});
    }
    HideFrom(count, rows);
    // Back to the start, or a short list could stay scrolled out of view after a long one.
    list->anchoredPosition = {};
}
