/*
 * Declares a popup whose layout is rebuilt as a whole: the pools of sections and cards outlive a
 * build, while the offsets, the card counts and the scroll limit are written anew by it. The tabs
 * move the content through scrollTween, and the content moves the tabs through currentTabIndex.
 */
#pragma once

#include "engine/canvas/scroll_view.h"
#include "engine/canvas/text.h"
#include "engine/time/tween.h"
#include "game/shop/card_rows.h"
#include "game/shop/monetization_enhance_item.h"
#include "game/shop/shop_content.h"
#include "game/shop/shop_item.h"
#include "game/ui/game_popup.h"
#include "game/ui/tab_group.h"

using OfferRecord = struct Data7;

/// The shop: a column of sections, one for each tab that has offers, and beside it the tabs, which lead to
/// them.
class ShopPanel : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Close(bool animated) override;
    void OnRevealed(Any result) override;

    void Click_BuyGold();
    void Click_BuyGem();
    void OnRightContentChangePosition();
    // Once the move has ended, OnRightContentChangePosition lets the tabs follow the content
    // again.
    void StopMovingToTab() { scrollTween.Kill(); }

private:
    void Update() override;
    void PrepareLayout();
    void Listen(bool on);
    void Refresh();
    void RefreshBalances();
    void RefreshDailyFreeIndicator();

    void BuildShop();
    void HideAll();
    float LayOutSection(ShopTab tab, const Ref<ShopContent>& section);
    void LayOut(const Shared<OfferRecord>& offer, const Ref<ShopContent>& section, CardRows& rows);
    void LayOutRecommended(const Ref<ShopContent>& section, CardRows& rows);
    void LayOutSupplies(const Ref<ShopContent>& section, CardRows& rows);
    Ref<ShopItem> TakeCard(const OfferRecord& offer, const Ref<ShopContent>& section);

    void OnTabChanged(int index);
    void MoveTo(ShopTab tab);
    int TabInView() const;
    void ReloadShop();
    void OnShopDataReceived(int key, int resultCode);
    void OnRecommendedBought();

    Ref<TabGroup> tabGroup;
    Ref<Object> indicatorDailyFree;
    Ref<Text> goldText;
    Ref<Text> gemText;
    Ref<ScrollView> rightContent;
    float rightContentMoveTime = 0.75f;
    Ease rightContentMoveEase = Ease::OutExpo;
    Ref<ShopContent> shopContentTemplate;
    // Added below the cards, except where a section is held at its least height.
    float shopContentPaddingBot = 45;
    std::vector<Ref<ShopItem>> shopItemTemplates;  // by layout
    float shopItemSpacing = 32;                    // between cards and beside them
    float shopItemPaddingTop = -90;
    float shopItemLineHeight = 40;
    Ref<MonetizationEnhanceItem> monetiItemTemplate;
    float recommendedTopOffset = 14;

    std::vector<Ref<MonetizationEnhanceItem>> monetiItems;
    // Distance of a section from the top of the content. TabInView stops at the first one not
    // reached, so the offsets must not fall along the map.
    OrderedMap<ShopTab, float> sectionOffsets;
    std::vector<Ref<ShopContent>> shopContents;
    OrderedMap<ShopItemLayout, std::vector<Ref<ShopItem>>> shopItemsByLayout;
    // Cards taken by the current build, which is also the index of the next card in
    // shopItemsByLayout.
    OrderedMap<ShopItemLayout, std::size_t> usedCards;
    // Update rebuilds the shop as soon as the real width differs from this.
    float contentWidth = 0;  // for which it is laid out
    float column3Width = 0;
    float column4Width = 0;
    float bannerWidth = 0;
    // Stays 0 when the sections fit into the view; no move goes beyond it.
    float maxScrollY = 0;
    Tween scrollTween;
    // First and last tab that have a section. A build without tabs leaves both as they were.
    int firstTabIndex = -1;
    int lastTabIndex = -1;
    int currentTabIndex = -1;
    bool isBuildPending = false;  // new offers came while another screen covered the shop
};
