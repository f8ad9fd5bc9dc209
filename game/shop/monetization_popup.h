#pragma once

#include "engine/canvas/text.h"
#include "game/shop/monetization_enhance_item.h"
#include "game/shop/shop_item.h"
#include "game/ui/game_popup.h"

struct MonetizationPopupData {
    ShopTab shopTab = {};
    std::string content;  // why it opens

    /// For Gold_Pack, Gem_Top_Up and Supplies.
    static MonetizationPopupData For(ShopTab tab);
};

/// The packs of one tab of the shop, for players who lack gold, gems or supplies.
class MonetizationPopup : public GamePopup {
public:
    static void Open(ShopTab tab);
    /// After a purchase the player comes back to the packs that he had left for others.
    static void ReturnAfterPurchase();

    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void OnRevealed(Any result) override;
    void Click_ClosePopup();

private:
    void OnCreated() override;
    void OnResetDailyShop();
    void OnShopDataResponse(int key, int resultCode);

    void CalculateLayout();
    void BuildContent();
    void LayOutSupplies();
    void LayOutPacks(float top, OrderedMap<ShopItemLayout, std::vector<Ref<ShopItem>>>& cards,
                     const Ref<Object>& container);

    Ref<Text> contentText;
    Ref<Object> title1;
    Ref<Object> title2;
    Ref<RectTransform> rightContent;
    Ref<Object> contentGem;
    Ref<Object> contentGold;
    Ref<Object> contentEnhance;
    Ref<MonetizationEnhanceItem> monetizationItemTemplates;
    std::vector<Ref<ShopItem>> shopItemTemplates;  // by layout
    float monetizationLineHeight = 30;
    float monetizationEnhancePaddingTop = 90;
    float monetizationEnhancePaddingLeft = 45;
    float monetizationGoldPaddingTop = 110;
    float monetizationGoldPaddingLeft = 55;
    float monetizationGemPaddingLeft = 60;
    float monetizationGemPaddingTop = 140;

    Shared<MonetizationPopupData> monetizationPopupData;
    std::vector<Ref<MonetizationEnhanceItem>> enhanceItems;
    OrderedMap<ShopItemLayout, std::vector<Ref<ShopItem>>> gemItems;
    OrderedMap<ShopItemLayout, std::vector<Ref<ShopItem>>> goldItems;
    float contentPaddingLeft = 0;
    float column3Spacing = 0;
    float column4Spacing = 0;
};
