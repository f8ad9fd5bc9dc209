#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "game/shop/price_look.h"

using OfferRecord = struct Data7;

/// What all cards of offers share: discount, price, and the way to buy. The record belongs to the shop; cards
/// change it, so that all of them show the same.
class OfferCard : public Component {
public:
    void Click_BuyItem();

protected:
    void UpdateDiscount();
    void ShowPrice();
    void ShowSoldOut();
    /// The player has bought some of it.
    virtual void OnBought() = 0;

    Shared<OfferRecord> shopItemData;
    ShopItemLayout shopItemType = ShopItemLayout::None;
    Ref<Object> discount;
    Ref<Text> discountText;
    Ref<Text> priceText;
    Ref<PriceLook> priceLook;

private:
    void OnConfirmBuyClosed();
};
