#pragma once

#include "engine/canvas/image.h"
#include "game/shop/item_in_box_enhance.h"
#include "game/shop/offer_card.h"

using OfferRecord = struct Data7;

/// A pack of supplies with all that it holds.
class MonetizationEnhanceItem : public OfferCard {
public:
    /// Tiers 0 to 2 are the small, the large and the giant pack.
    void Bind(const Shared<OfferRecord>& item, float x, float y, int tier);
    void SetWidth(float width);
    Vec2 GetSize() const;

private:
    void OnCreated() override { HideCard(); }
    void HideCard() { object->SetActive(false); }
    void OnBought() override { ShowPrice(); }

    void UpdateSpacing();
    void ShowTier(int tier);
    void Refresh();
    void ShowItemsInBox();

    Vec2 sizeMonetizationItem;
    Vec2 sizeItemInBoxEnhance;
    std::vector<Shared<Texture>> imagesBg;  // by tier
    std::vector<Paint> paintsBg;            // behind them
    Ref<Image> background;
    Ref<Shape> ground;
    Ref<Text> titleText;
    Ref<RectTransform> itemPreviewScrollView;  // the card itself
    Ref<ItemInBoxEnhance> itemRateInformationTemplate;
    Ref<RectTransform> listItemsInBox;
    Ref<RectTransform> rightContent;  // as wide as a row of cells may be
    float monetizationMaxSpacing = 30;
    float monetizationPaddingTop = 20;
    float monetizationLineHeight = 119;
    float monetizationPaddingLeft = 20;
    float itemSpacing = 0;
    std::vector<Ref<ItemInBoxEnhance>> contentCells;
};
