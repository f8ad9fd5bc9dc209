#include "game/shop/moneti_lobby_popup.h"

#include "engine/data/format.h"
#include "game/common/common_utils.h"
#include "game/core/countdown.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/picture_cache.h"
#include "game/core/price_text.h"
#include "game/core/save_load_data.h"
#include "game/data/reasons.h"
#include "game/data/shop_records.h"
#include "game/inventory/confirm_buy_item_popup.h"
#include "game/inventory/shortage.h"
#include "game/net/network_manager.h"
#include "game/shop/box_contents.h"
#include "game/shop/monetization_manager.h"
#include "game/shop/purchase_reveal.h"
#include "game/startup/game_manager.h"
#include "game/texts/monetization_popup.h"
#include "game/texts/shop_panel.h"
#include "game/texts/toast_manager.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

COMPONENT(MonetiLobbyPopup, shopItemType, titleText, descriptionText, discount, discountText, priceText,
          priceLook, timeArea, timeRemain, itemPreviewTemplate, itemPreviewContent, background, loading,
          content, Click_BuyItem, Click_Information)

void MonetiLobbyPopup::Show(bool, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(false, data, std::move(onClosed), false);
    timeRemainCancel.Cancel();
    if (object->IsActive())
        SaveLoadData::Data.lastDateMonetizationShow = NetworkManager::GetServerTime().Date().ToString();
    shopItemData = data ? data.As<OfferRecord>() : PickRecommendedOffer();
    if (!shopItemData || shopItemData->QT >= 1) {
        priceText->text = LocalizeSystem::GetText(StringKey::Sold_out);
        return Hide(nullptr);
    }
    BuildContent();
    UpdatePrice();
    UpdateDiscount();
    CountdownToItemExpired(timeRemainCancel, shopItemData);
}

void MonetiLobbyPopup::OnCreated() {
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &MonetiLobbyPopup::OnReconnected});
}

/// It may have been bought in the moment when the connection broke.
void MonetiLobbyPopup::OnReconnected() {
    if (!object->IsActive()) return;
    shopItemData = MonetizationManager::EntryNow(shopItemData);
    BuildContent();  // its picture may still be on the way
    UpdatePrice();
}

// The offer outlives the lobby, and its banner would take room in each match. The cache still has the file.
void MonetiLobbyPopup::OnDestroyed() {
    if (shopItemData) shopItemData->lobbyBackground = nullptr;
}

void MonetiLobbyPopup::OnRevealed(Any result) {
    GamePopup::OnRevealed(result);
    UpdatePrice();  // it may have been bought in the popup above
    if (!shopItemData->lobbyBackground) DownloadBannerData();
}

/// The next one in turn; none when there is none.
Shared<OfferRecord> MonetiLobbyPopup::PickRecommendedOffer() const {
    const auto manager = MonetizationManager::Instance;
    ++manager->shownOfferIndex;
    const auto& places = manager->recommendedOfferIndices;
    const auto& offers = MonetizationManager::OffersOf(ShopTab::Recommended);
    if (places.empty()) return nullptr;
    const std::size_t place = places[manager->shownOfferIndex % places.size()];
    return place < offers.size() ? offers[place] : nullptr;
}

// ---- What it shows

void MonetiLobbyPopup::BuildContent() {
    const auto offer = shopItemData;
    DownloadBannerData();
    LocalizeSystem::TryGetItemName(offer->ResourceAssetId, titleText->text);
    LocalizeSystem::TryGetItemDescription(offer->ResourceAssetId, descriptionText->text);
    if (IsBox(*offer)) return ShowItems({offer->Information});
    ShowItems(offer->ItemsInBox);
    const auto show = [this, offer] {
        if (offer == shopItemData) ShowItems(offer->ItemsInBox);
    };
    RequestBoxContents(offer, {this, show});
}

void MonetiLobbyPopup::ShowItems(const std::vector<Shared<ItemRecord>>& items) {
    ShowPreviews(items, previewSlots, itemPreviewTemplate, itemPreviewContent);
}

Task<> MonetiLobbyPopup::DownloadBannerData() {
    const auto offer = shopItemData;
    if (!offer->lobbyBackground) {
        content->SetActive(false);
        loading->SetActive(true);
        const auto fetching = PictureCache::Get(
            Join(FirebaseManager::Config.ServerAsset, "/Banner/", std::to_string(offer->SID), "/lobby.png"));
        offer->lobbyBackground = co_await fetching;
    }
    if (offer != shopItemData) co_return;
    if (!offer->lobbyBackground) {
        if (object->IsActive()) Hide(nullptr);
        co_return;
    }
    content->SetActive(true);
    loading->SetActive(false);
    background->sprite = offer->lobbyBackground;
}

void MonetiLobbyPopup::UpdatePrice() {
    priceText->text = PriceText::Of(*shopItemData);
    priceLook->Show(*shopItemData);
}

void MonetiLobbyPopup::UpdateDiscount() {
    const auto badge = PriceText::Discount(*shopItemData, shopItemType);
    discount->SetActive(!badge.empty());
    discountText->text = badge;
}

/// Whatever their own end, the lobby's offers are for one day.
Task<> MonetiLobbyPopup::CountdownToItemExpired(CancelSource&, Shared<OfferRecord> offer) {
    timeArea->SetActive(!offer->ET.empty());
    if (offer->ET.empty()) co_return;
    const auto text = LocalizeSystem::GetText(StringKey::Expired_in);
    for (auto countdown = Countdown::ToMidnight(); countdown.Left() > TimeSpan();
         co_await countdown.NextSecond())
        timeRemain->text = Format(text, Trim(CommonUtils::FormatTimeLeft(countdown.Left(), false)));
    timeArea->SetActive(false);
    offer->QT = offer->AC;
    UpdatePrice();
}

// ---- Buying

void MonetiLobbyPopup::Click_BuyItem() {
    shopItemData->QT < 1 ? BuyItem() : ToastManager::Say(StringKey::Toast_item_sold_out);
}

void MonetiLobbyPopup::Click_Information() {
    UiManager::Instance->ShowPopup<ConfirmBuyItemPopup>({.data = shopItemData});
}

void MonetiLobbyPopup::BuyItem() {
    if (!shopItemData->FR) {
        int price = 0;
        if (!PriceText::TryGetPrice(*shopItemData, price)) return Hide(nullptr);
        const bool isGold = shopItemData->CU == OfferRecord::paidInGold;
        const auto balance = isGold ? NetworkManager::PlayerData->G : GameManager::GemBalance;
        const auto tab = isGold ? ShopTab::Gold_Pack : ShopTab::Gem_Top_Up;
        if (balance < price)
            return OfferMissing(tab, price - balance, "", {this, [this, tab] { Hide(tab); }});
    }
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::Purchase, PurchaseRequest{.I = shopItemData->ID},
                                               {this, &MonetiLobbyPopup::OnBuyItemResponse}, 5, 1);
}

void MonetiLobbyPopup::OnBuyItemResponse(int, int resultCode) {
    GameManager::ShowLoading(false);
    const auto offer = shopItemData = MonetizationManager::EntryNow(shopItemData);
    if (resultCode == 0 || resultCode == Reason::GoodsInMail) {
        offer->BuyItemSuccess();
        GameEventHub::Trigger(GameEvent::Buy_Moneti_Done);
        const auto next = std::exchange(onClosed, {});  // the lobby's next notice waits until all was seen
        Hide(nullptr);
        return RevealPurchase(offer, "MonetiLobbyPopup", next);
    }
    TellPurchaseFailure(*offer, resultCode, {this, &MonetiLobbyPopup::OnBuyItemResponse});
    UpdatePrice();
    if (!PriceText::IsSoldOut(*offer)) return;
    GameEventHub::Trigger(GameEvent::Buy_Moneti_Done);
    if (!content->IsActive()) Hide(nullptr);
}
