#pragma once

#include "engine/canvas/scroll_view.h"
#include "game/shop/item_rate_information.h"
#include "game/ui/tab_group.h"

using OfferRecord = struct Data7;

/// What an offered box holds: of a pack all of it, of a crate the chances, with a tab for each kind of thing.
class BoxPreview : public Component {
public:
    /// Whether there is such a box in the offer.
    static bool IsFor(const OfferRecord& offer);

    /// What a pack holds must be known before one may buy it.
    void Show(const Shared<OfferRecord>& offer, Ref<Object> buyButton);
    void Hide();

private:
    void ShowContents();
    void FillGiftRows();
    void ShowGachaTabTitles();
    void ShowGachaTab(int index);
    template <class Filter>
    void FillRows(std::vector<Ref<ItemRateInformation>>& rows, const Ref<RectTransform>& list,
                  Filter isShown);

    Ref<Object> previewItemInGiftBox;
    Ref<RectTransform> listItemsInBox;
    Ref<Object> previewItemInGachaBox;
    Ref<TabGroup> tabGroup;
    std::vector<Ref<Object>> tabTitles;  // weapons, rings, wings, gems, items, outfits, skins, money
    Ref<ScrollView> scrollRect;
    Ref<ItemRateInformation> itemRateInformationTemplate;

    Shared<OfferRecord> shopItemData;
    std::vector<Ref<ItemRateInformation>> giftRows;
    std::vector<Ref<ItemRateInformation>> gachaRows;
    int currentTab = 0;
};
