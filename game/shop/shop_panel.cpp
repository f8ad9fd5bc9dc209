/*
 * Builds the shop's scrolling column from the offers that MonetizationManager holds, and keeps the
 * tabs and the scroll position in step. Showing the panel, a reconnect, a new width or an answer
 * from the server leads to BuildShop, which hides the pooled sections and cards and hands them out
 * again from the first one. The offsets and maxScrollY that it writes are what MoveTo and
 * TabInView read later. PrepareLayout has to run before BuildShop, since the widths of the cards
 * come from it.
 */
#include "game/shop/shop_panel.h"

#include "engine/data/text.h"
#include "engine/log/log.h"
#include "game/common/common_utils.h"
#include "game/core/game_event_hub.h"
#include "game/data/remote_config_manager.h"
#include "game/data/shop_records.h"
#include "game/net/network_manager.h"
#include "game/shop/card_pool.h"
#include "game/shop/monetization_manager.h"
#include "game/startup/game_manager.h"

COMPONENT(ShopPanel, tabGroup, indicatorDailyFree, goldText, gemText, rightContent, rightContentMoveTime,
          rightContentMoveEase, shopContentTemplate, shopContentPaddingBot, shopItemTemplates,
          shopItemSpacing, shopItemPaddingTop, shopItemLineHeight, monetiItemTemplate, recommendedTopOffset,
          Click_BuyGold, Click_BuyGem, OnRightContentChangePosition, StopMovingToTab)

namespace {

constexpr float headStart = 200;  // a section counts as reached this much earlier

// Tab indices start at 0 and the values of ShopTab at 1, so value 3 is index 2; OnTabChanged adds
// the 1 again.
int IndexOf(ShopTab tab) { return static_cast<int>(tab) - 1; }

}  // namespace

// The widths come before Refresh, which lays out the cards with them. A move left running from the
// last visit would shift the content after BuildShop has chosen the tab in view, so it is stopped
// first.
void ShopPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) {
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), dim);
    PrepareLayout();
    scrollTween.Kill();
    Refresh();
    if (MonetizationManager::AreOffersOld()) ReloadShop();
}

void ShopPanel::OnRevealed(Any result) {
    GamePopup::OnRevealed(result);
    if (isBuildPending) BuildShop();
}

void ShopPanel::Close(bool animated) {
    GamePopup::Close(animated);
    Listen(false);
    GameEventHub::Trigger(GameEvent::Shop_Panel_Closed);
}

// A phone may be unfolded, or show another program beside the game.
void ShopPanel::Update() {
    // PrepareLayout stores the new width, so one change of width leads to one build and not to one
    // in each frame.
    if (contentWidth == rightContent->content->LocalRect().width) return;
    PrepareLayout();
    BuildShop();
}

void ShopPanel::PrepareLayout() {
    contentWidth = rightContent->content->LocalRect().width;
    // On wide screens the cards grow, not the gaps between them.
    bannerWidth = contentWidth - 2 * shopItemSpacing;
    // With a content 1100 wide and a spacing of 32 the banner gets 1036, a card of three (1036 -
    // 64) / 3 = 324 and a card of four (1036 - 96) / 4 = 235.
    column3Width = (bannerWidth - 2 * shopItemSpacing) / 3;
    column4Width = (bannerWidth - 3 * shopItemSpacing) / 4;
    Listen(false);  // it may have left without Close
    Listen(true);
}

// Both directions walk the same table, so an event added here is also taken off again.
void ShopPanel::Listen(bool on) {
    const std::pair<GameEvent, GameEventCallback> listeners[] = {
        {GameEvent::Reset_Daily_Shop, {this, &ShopPanel::ReloadShop}},
        {GameEvent::Reconnect_Done, {this, &ShopPanel::Refresh}},
        {GameEvent::Gold_Gem_Currency_Changed, {this, &ShopPanel::RefreshBalances}},
        {GameEvent::Number_Item_Free_Changed, {this, &ShopPanel::RefreshDailyFreeIndicator}},
        {GameEvent::Buy_ShopItem_Banner_Done, {this, &ShopPanel::OnRecommendedBought}}};
    for (const auto& [event, listener] : listeners)
        on ? GameEventHub::Register(event, listener) : GameEventHub::Unregister(event, listener);
}

void ShopPanel::Refresh() {
    RefreshBalances();
    RefreshDailyFreeIndicator();
    BuildShop();
}

void ShopPanel::RefreshBalances() {
    const auto& player = NetworkManager::PlayerData;
    // Until the player's data is there the texts keep what they show.
    if (!player) return;
    goldText->text = CommonUtils::FormatAmount(player->G);
    gemText->text = CommonUtils::FormatAmount(GameManager::GemBalance);
}

void ShopPanel::RefreshDailyFreeIndicator() {
    const auto& shop = NetworkManager::Instance->ShopRespondData;
    indicatorDailyFree->SetActive(shop && shop->NumberItemFreeInShop > 0);
}

// ---- Sections and cards

void ShopPanel::BuildShop() {
    // An inactive panel is not laid out; the flag lets OnRevealed make up for it.
    isBuildPending = !object->IsActive();
    if (isBuildPending) return;
    HideAll();
    std::vector<int> tabs;
    sectionOffsets = {};
    float top = 0;
    for (const auto& entry : ValuesOf<ShopTab>()) {
        const auto tab = static_cast<ShopTab>(entry.value);
        if (MonetizationManager::OffersOf(tab).empty()) continue;
        if (tab == ShopTab::Recommended && !RemoteConfigManager::Config->EFMS) continue;
        sectionOffsets[tab] = top;
        // The number of tabs kept so far is the index of the section. A Recommended section
        // without cards adds no tab, so the next tab takes the same section object and the same
        // offset.
        const auto section = GetOrCreateItem(tabs.size(), shopContents, shopContentTemplate,
                                             Ref<Object>(rightContent->content->object));
        const float extent = LayOutSection(tab, section);
        if (extent == 0 && tab == ShopTab::Recommended) {
            section->object->SetActive(false);
            continue;
        }
        // The section's own size is its least height. With a size of 300 and a padding of 45,
        // cards that reach down to 280 give 300, and cards that reach down to 310 give 355.
        const float height = extent < section->size.y ? section->size.y : extent + shopContentPaddingBot;
        section->SetHeight(height);
        top += height;
        tabs.push_back(IndexOf(tab));
    }
    maxScrollY = std::max(top - rightContent->object->Get<RectTransform>()->LocalRect().height, 0.0f);
    if (!tabs.empty()) {
        firstTabIndex = tabs.front();
        lastTabIndex = tabs.back();
    }
    tabGroup->SetListeners({this, &ShopPanel::OnTabChanged});
    tabGroup->ShowTabs(tabs);
    if (tabs.empty()) return;
    auto& place = rightContent->content->anchoredPosition;  // the player goes on where he was
    // The new shop may be shorter: a place of 1500 becomes 1200 when maxScrollY is now 1200.
    place.y = std::min(place.y, maxScrollY);
    currentTabIndex = TabInView();
    tabGroup->SetCurrentTab(currentTabIndex, true);
}

// Emptying usedCards makes TakeCard count from 0 again, so the hidden cards are the first to be
// taken.
void ShopPanel::HideAll() {
    HideFrom(0, shopContents);
    for (const auto& [layout, cards] : shopItemsByLayout) HideFrom(0, cards);
    HideFrom(0, monetiItems);
    usedCards = {};
}

/// Returns how far down its cards reach.
float ShopPanel::LayOutSection(ShopTab tab, const Ref<ShopContent>& section) {
    section->Setup(tab);
    section->SetMargin(shopItemSpacing);
    const bool isRecommended = tab == ShopTab::Recommended;
    CardRows rows(shopItemSpacing, shopItemPaddingTop + (isRecommended ? recommendedTopOffset : 0),
                  shopItemLineHeight);
    if (isRecommended) {
        LayOutRecommended(section, rows);
    } else if (tab == ShopTab::Supplies) {
        LayOutSupplies(section, rows);
    } else {
        for (const auto& offer : MonetizationManager::OffersOf(tab)) LayOut(offer, section, rows);
    }
    return rows.extent;
}

/// The next card of the offer's layout, in this section. None when there is no such layout.
Ref<ShopItem> ShopPanel::TakeCard(const OfferRecord& offer, const Ref<ShopContent>& section) {
    // DT counts the templates from 1. A value outside them is logged, and the callers pass over
    // the offer before it takes up a place in the rows.
    const int layout = offer.DT - 1;
    if (layout < 0 || layout >= std::ssize(shopItemTemplates)) {
        LogWarning(Join("offer ", std::to_string(offer.ID), " has no layout"));
        return nullptr;
    }
    // Cards are pooled by Type across the sections, so a reused one may still hang in another
    // section; SetParent brings it into this one.
    const auto card = GetOrCreateItem(usedCards[offer.Type]++, shopItemsByLayout[offer.Type],
                                      shopItemTemplates[layout], Ref<Object>(section->object));
    card->object->SetParent(section->object);
    return card;
}

void ShopPanel::LayOut(const Shared<OfferRecord>& offer, const Ref<ShopContent>& section, CardRows& rows) {
    const auto card = TakeCard(*offer, section);
    if (!card) return;
    const bool isOfFour = offer->Type == ShopItemLayout::Column_4,
               isOfThree = offer->Type == ShopItemLayout::Column_3;
    // The number of columns has to be known before the place of the card is read from rows.next.
    rows.Begin(isOfFour ? 4 : isOfThree ? 3 : 1);
    if (isOfFour || isOfThree) {
        card->SetWidth(isOfFour ? column4Width : column3Width);
    } else {
        card->ScaleToWidth(bannerWidth);
    }
    card->Bind(offer, rows.next.x, rows.next.y);
    // Comes last, because the size depends on the width set above and the next place depends on
    // the size.
    rows.Add(card->GetSize(), shopItemSpacing);
}

/// Only what suits the player, each as wide as the shop.
void ShopPanel::LayOutRecommended(const Ref<ShopContent>& section, CardRows& rows) {
    const auto& player = NetworkManager::PlayerData;
    // When this leaves an extent of 0, BuildShop hides the section and gives it no tab.
    if (!player) return;
    for (const int index : MonetizationManager::RecommendedFor(*player)) {
        // The numbers are places in the list of Recommended offers, not the IDs of offers.
        const auto& offer = MonetizationManager::OffersOf(ShopTab::Recommended)[index];
        const auto card = TakeCard(*offer, section);
        if (!card) continue;
        card->ScaleToWidth(bannerWidth);
        card->Bind(offer, rows.next.x, rows.next.y);
        rows.Add(card->GetSize(), 0);
    }
}

void ShopPanel::LayOutSupplies(const Ref<ShopContent>& section, CardRows& rows) {
    const auto& offers = MonetizationManager::OffersOf(ShopTab::Supplies);
    rows.Begin(3);
    for (std::size_t i = 0; i < offers.size(); ++i) {
        // A single section uses this pool, so the place of the offer can serve as the index of the
        // card.
        const auto card = GetOrCreateItem(i, monetiItems, monetiItemTemplate, Ref<Object>(section->object));
        card->object->SetParent(section->object);
        card->SetWidth(column3Width);
        card->Bind(offers[i], rows.next.x, rows.next.y, rows.Column());
        rows.Add(card->GetSize(), shopItemSpacing);
    }
}

// ---- The tabs and the place of the content

void ShopPanel::OnTabChanged(int index) {
    currentTabIndex = index;
    MoveTo(static_cast<ShopTab>(index + 1));
}

void ShopPanel::Click_BuyGold() { MoveTo(ShopTab::Gold_Pack); }

void ShopPanel::Click_BuyGem() { MoveTo(ShopTab::Gem_Top_Up); }

void ShopPanel::MoveTo(ShopTab tab) {
    const auto offset = sectionOffsets.find(tab);
    // A tab without a section is ignored, as when gold is clicked while no gold packs are on
    // offer.
    if (offset == sectionOffsets.end()) return;
    scrollTween.Kill();
    // A section near the end cannot reach the top of the view: with an offset of 1800 and a
    // maxScrollY of 1500 the move ends at 1500.
    scrollTween = Tween::To(rightContent->content, &RectTransform::anchoredPosition,
                            Vec2{0, std::min(offset->second, maxScrollY)},
                            {.seconds = rightContentMoveTime, .ease = rightContentMoveEase});
}

// With offsets 0, 900 and 1700, a y of 750 is past 900 - 200 but not past 1700 - 200, so the
// second tab is in view; at exactly 700 it is still the first. The two ends are decided
// beforehand, because a short last section might not be reached by its offset.
int ShopPanel::TabInView() const {
    const float y = rightContent->content->anchoredPosition.y;
    if (y <= 0) return firstTabIndex;
    if (y >= maxScrollY) return lastTabIndex;
    int index = 0;
    for (const auto& [tab, offset] : sectionOffsets) {
        if (y <= offset - headStart) break;
        index = IndexOf(tab);
    }
    return index;
}

void ShopPanel::OnRightContentChangePosition() {
    if (scrollTween.IsRunning()) return;  // to the tab that the player has chosen
    const int index = TabInView();
    // The tabs are told just when the index differs from the former one, not at each step of the
    // scroll.
    if (std::exchange(currentTabIndex, index) != index) tabGroup->SetCurrentTab(index, false);
}

// ---- News

void ShopPanel::ReloadShop() {
    tabGroup->ShowTabs({});
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::ShopList, nullptr,
                                               {this, &ShopPanel::OnShopDataReceived}, 5, 1);
}

void ShopPanel::OnShopDataReceived(int key, int resultCode) {
    GameManager::ShowLoading(false);
    // Built before the error is shown, so that the tabs emptied by ReloadShop are back behind the
    // popup.
    BuildShop();  // with the former offers, when there are no new ones
    if (resultCode != 0) NetworkManager::ShowErrorPopup(key, resultCode);
}

void ShopPanel::OnRecommendedBought() {
    // BuildShop merely notes a pending build on an inactive panel, so the panel is switched on
    // first.
    object->SetActive(true);
    BuildShop();
}
