#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/time/task.h"
#include "game/inventory/inventory_slot_item.h"
#include "game/shop/price_look.h"
#include "game/ui/game_popup.h"

using OfferRecord = struct Data7;

/// One offer of the day, large, over the lobby. Without a record it shows the next one that is recommended.
class MonetiLobbyPopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void OnRevealed(Any result) override;
    void Click_BuyItem();
    void Click_Information();

private:
    void OnCreated() override;
    void OnDestroyed() override;
    void OnReconnected();
    Shared<OfferRecord> PickRecommendedOffer() const;
    void BuildContent();
    Task<> DownloadBannerData();
    void ShowItems(const std::vector<Shared<ItemRecord>>& items);
    void UpdatePrice();
    void UpdateDiscount();
    Task<> CountdownToItemExpired(CancelSource& cancel, Shared<OfferRecord> offer);

    void BuyItem();
    void OnBuyItemResponse(int key, int resultCode);

    ShopItemLayout shopItemType = ShopItemLayout::None;
    Ref<Text> titleText;
    Ref<Text> descriptionText;
    Ref<Object> discount;
    Ref<Text> discountText;
    Ref<Text> priceText;
    Ref<PriceLook> priceLook;
    Ref<Object> timeArea;
    Ref<Text> timeRemain;
    Ref<InventorySlotItem> itemPreviewTemplate;
    Ref<RectTransform> itemPreviewContent;
    Ref<Image> background;
    Ref<Object> loading;
    Ref<Object> content;

    Shared<OfferRecord> shopItemData;
    std::vector<Ref<InventorySlotItem>> previewSlots;
    CancelSource timeRemainCancel;
};
