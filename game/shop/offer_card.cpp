/*
 * Handles the buying and the price display that cards of offers have in common. A click opens the
 * confirmation popup with the card's record; when that closes, the card takes the shop's present
 * record and compares two counters to learn whether something was bought. If so, the derived class
 * redraws itself in OnBought.
 */
#include "game/shop/offer_card.h"

#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/price_text.h"
#include "game/inventory/confirm_buy_item_popup.h"
#include "game/shop/monetization_manager.h"
#include "game/texts/shop_panel.h"
#include "game/texts/toast_manager.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

COMPONENT(OfferCard, shopItemType, discount, discountText, priceText, priceLook, Click_BuyItem)

void OfferCard::UpdateDiscount() {
    // An empty text means that there is no discount to show.
    const auto badge = PriceText::Discount(*shopItemData, shopItemType);
    discount->SetActive(!badge.empty());
    discountText->text = badge;
}

void OfferCard::ShowPrice() {
    priceText->text = PriceText::Of(*shopItemData);
    priceLook->Show(*shopItemData);
}

void OfferCard::ShowSoldOut() {
    priceText->text = LocalizeSystem::GetText(StringKey::Sold_out);
    priceLook->Show(PriceState::SoldOut);
}

void OfferCard::Click_BuyItem() {
    if (PriceText::IsSoldOut(*shopItemData)) return ToastManager::Say(StringKey::Toast_item_sold_out);
    // Runs when the confirmation has loaded, not at the click; MonetizationPopup hides itself on
    // this event.
    const auto announce = [] { GameEventHub::Trigger(GameEvent::Show_Confirm_Buy); };
    UiManager::Instance->ShowPopup<ConfirmBuyItemPopup>(
        {.loadPopupDone = {this, announce},
         .data = shopItemData,
         .closeCallback = {this, &OfferCard::OnConfirmBuyClosed}});
}

void OfferCard::OnConfirmBuyClosed() {
    shopItemData = MonetizationManager::EntryNow(shopItemData);  // which has counted the purchase
    // The popup closes the same way after a purchase and after a refusal, so the counters decide.
    // With lastQT 1 and QT 2 something was bought; lastQT becomes 2, and closing the popup again
    // without buying reports nothing.
    if (shopItemData->QT == shopItemData->lastQT) return;
    shopItemData->lastQT = shopItemData->QT;
    OnBought();
}
