/*
 * Shows one tab's packs as cards and keeps a trail of visited tabs in MonetizationManager's
 * offerQueue. Show stores the data, puts the tab at the front of the queue, then works out the
 * spacing and builds the cards; the spacing must come first, because both layout methods read it.
 * Cards are kept between builds, and those left over are hidden. The events registered in
 * OnCreated hide the popup for a purchase or build it again after a reconnect or a new day.
 * ReturnAfterPurchase reads the queue to find the tab to reopen.
 */
#include "game/shop/monetization_popup.h"

#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/price_text.h"
#include "game/data/shop_records.h"
#include "game/net/network_manager.h"
#include "game/shop/card_pool.h"
#include "game/shop/card_rows.h"
#include "game/shop/monetization_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/monetization_popup.h"
#include "game/ui/ui_manager.h"

COMPONENT(MonetizationPopup, contentText, title1, title2, rightContent, contentGem, contentGold,
          contentEnhance, monetizationItemTemplates, shopItemTemplates, monetizationLineHeight,
          monetizationEnhancePaddingTop, monetizationEnhancePaddingLeft, monetizationGoldPaddingTop,
          monetizationGoldPaddingLeft, monetizationGemPaddingLeft, monetizationGemPaddingTop,
          Click_ClosePopup)

MonetizationPopupData MonetizationPopupData::For(ShopTab tab) {
    // Tabs other than Gold_Pack and Gem_Top_Up get the text for supplies.
    const auto reason = tab == ShopTab::Gold_Pack    ? StringKey::Need_more_gold
                        : tab == ShopTab::Gem_Top_Up ? StringKey::Need_more_gem
                                                     : StringKey::Enhance_packages;
    return {tab, LocalizeSystem::GetText(reason)};
}

void MonetizationPopup::Open(ShopTab tab) {
    UiManager::Instance->ShowPopup<MonetizationPopup>({.data = MonetizationPopupData::For(tab)});
}

// The front of the queue is the tab where the purchase was made, so it goes first, and the next
// entry is the page before it. With {Gem_Top_Up, Supplies} the first removal leaves {Supplies},
// and that tab opens again.
void MonetizationPopup::ReturnAfterPurchase() {
    const auto manager = MonetizationManager::Instance;
    manager->DequeueOffer();
    if (manager->offerQueue.empty()) return;
    const auto tab = manager->offerQueue.front();
    // An earlier gem page isn't reopened, and the rest of the trail is dropped with it.
    if (tab == ShopTab::Gem_Top_Up) return manager->ClearOfferQueue();
    if (tab != ShopTab::Supplies && tab != ShopTab::Gold_Pack) return;
    // Show will put this tab in the queue again, so without this removal it would stand there
    // twice.
    manager->DequeueOffer();
    Open(tab);
}

void MonetizationPopup::OnCreated() {
    // OfferCard triggers this once the confirmation popup has loaded. Hide leaves the queue as it
    // is, so the way back survives the purchase.
    GameEventHub::Register(GameEvent::Show_Confirm_Buy, {this, [this](Any result) { Hide(result); }});
    GameEventHub::Register(GameEvent::Reset_Daily_Shop, {this, &MonetizationPopup::OnResetDailyShop});
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &MonetizationPopup::BuildContent});
}

void MonetizationPopup::Show(bool, Any data, Callback<Any> onClosed, bool dim) {
    // The first argument is passed on as false, whatever the caller asked for.
    GamePopup::Show(false, data, std::move(onClosed), dim);
    monetizationPopupData = data.As<MonetizationPopupData>();
    // Without data of the right type an empty record stands in, since the methods below read it
    // without a check.
    if (!monetizationPopupData) monetizationPopupData = Share<MonetizationPopupData>();
    contentText->text = monetizationPopupData->content;
    MonetizationManager::Instance->PushOffer(monetizationPopupData->shopTab);
    CalculateLayout();
    BuildContent();
}

// The tab isn't pushed here: it got its entry in Show, and a second one would lead
// ReturnAfterPurchase back to the same page.
void MonetizationPopup::OnRevealed(Any) {
    CalculateLayout();
    BuildContent();
}

// A player who closes the popup himself gives up the way back, unlike one who leaves it for the
// confirmation of a purchase.
void MonetizationPopup::Click_ClosePopup() {
    MonetizationManager::Instance->ClearOfferQueue();
    Click_DefaultClosePopup();
}

// ---- Cards

void MonetizationPopup::CalculateLayout() {
    // Width of rightContent that the cards may not use.
    constexpr float besideTheCards = 300;
    const float room = rightContent->LocalRect().width - besideTheCards;
    // Template 2 gives the width for rows of three and template 1 for rows of four; supplies
    // replace the former with their own card.
    float three = shopItemTemplates[2]->GetSize().x;
    switch (monetizationPopupData->shopTab) {
        case ShopTab::Gem_Top_Up:
            contentPaddingLeft = monetizationGemPaddingLeft;
            break;
        case ShopTab::Gold_Pack:
            contentPaddingLeft = monetizationGoldPaddingLeft;
            break;
        case ShopTab::Supplies:
            contentPaddingLeft = monetizationEnhancePaddingLeft;
            three = monetizationItemTemplates->GetSize().x;
            break;
        default:
            break;
    }
    // What the cards and both side paddings leave over is shared among the gaps, two in a row of
    // three and three in a row of four. With room 1200, padding 55 and cards 330 wide, 1200 - 990
    // - 110 = 100 gives gaps of 50.
    column3Spacing = (room - 3 * three - 2 * contentPaddingLeft) / 2;
    column4Spacing = (room - 4 * shopItemTemplates[1]->GetSize().x - 2 * contentPaddingLeft) / 3;
}

void MonetizationPopup::BuildContent() {
    // The events of a reconnect and a new day can come while the popup is hidden.
    if (!object->IsActive()) return;
    const auto tab = monetizationPopupData->shopTab;
    const bool isGold = tab == ShopTab::Gold_Pack, isGems = tab == ShopTab::Gem_Top_Up,
               isSupplies = tab == ShopTab::Supplies;
    if (!isGold && !isGems && !isSupplies) return;
    contentGold->SetActive(isGold);
    contentGem->SetActive(isGems);
    contentEnhance->SetActive(isSupplies);
    // One doubled pack in the tab is enough to show both titles.
    const bool hasDouble = std::ranges::any_of(MonetizationManager::OffersOf(tab),
                                               [](const auto& pack) { return PriceText::IsDouble(*pack); });
    title1->SetActive(hasDouble);
    title2->SetActive(hasDouble);
    if (isSupplies) return LayOutSupplies();
    // Gold and gems have separate card lists, because their cards belong to different containers.
    isGold ? LayOutPacks(monetizationGoldPaddingTop, goldItems, contentGold)
           : LayOutPacks(monetizationGemPaddingTop, gemItems, contentGem);
}

void MonetizationPopup::LayOutSupplies() {
    const auto& offers = MonetizationManager::OffersOf(ShopTab::Supplies);
    // Supplies stand in a single row. With padding 45, cards 300 wide and gaps of 40 they begin at
    // 45, 385 and 725.
    float x = contentPaddingLeft;
    for (std::size_t i = 0; i < offers.size(); ++i) {
        const auto card = GetOrCreateItem(i, enhanceItems, monetizationItemTemplates, contentEnhance);
        card->Bind(offers[i], x, -monetizationEnhancePaddingTop, static_cast<int>(i));
        x += card->GetSize().x + column3Spacing;
    }
    // A shorter list than last time would otherwise leave old cards on screen.
    HideFrom(offers.size(), enhanceItems);
}

void MonetizationPopup::LayOutPacks(float top, OrderedMap<ShopItemLayout, std::vector<Ref<ShopItem>>>& cards,
                                    const Ref<Object>& container) {
    CardRows rows(contentPaddingLeft, top, monetizationLineHeight);
    // Counts the cards taken so far for each layout. The lists are kept by layout because a card
    // made from one template can't serve for another.
    OrderedMap<ShopItemLayout, std::size_t> used;
    for (const auto& pack : MonetizationManager::OffersOf(monetizationPopupData->shopTab)) {
        const bool isOfFour = pack->Type == ShopItemLayout::Column_4;
        if (!isOfFour && pack->Type != ShopItemLayout::Column_3) continue;  // they have no place here
        const auto card = GetOrCreateItem(used[pack->Type]++, cards[pack->Type],
                                          shopItemTemplates[pack->DT - 1], container);
        // The row has to be told its number of columns before its next position is read.
        rows.Begin(isOfFour ? 4 : 3);
        card->Bind(pack, rows.next.x, rows.next.y);
        rows.Add(card->GetSize(), isOfFour ? column4Spacing : column3Spacing);
    }
    // This goes through the layouts that have cards, not those in today's offers: a layout without
    // packs now has a count of 0, so its cards are hidden from the first on.
    for (const auto& [layout, all] : cards) HideFrom(used[layout], all);
}

// ---- A new day

void MonetizationPopup::OnResetDailyShop() {
    // The loading sign stays until OnShopDataResponse, which removes it before it looks at the
    // result, so a failed request doesn't leave it up.
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::ShopList, nullptr,
                                               {this, &MonetizationPopup::OnShopDataResponse}, 5, 1);
}

void MonetizationPopup::OnShopDataResponse(int key, int resultCode) {
    GameManager::ShowLoading(false);
    // After an error the cards stay as they were; after success BuildContent reads the offers
    // again.
    if (resultCode != 0) return NetworkManager::ShowErrorPopup(key, resultCode);
    BuildContent();
}
