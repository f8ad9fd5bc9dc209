#pragma once

#include "engine/canvas/image.h"
#include "engine/time/task.h"
#include "game/inventory/inventory_slot_item.h"
#include "game/shop/offer_card.h"

using OfferRecord = struct Data7;

/// An offer of the shop, in the layout that its template has.
class ShopItem : public OfferCard {
public:
    /// Shows the offer at this place of its parent.
    void Bind(const Shared<OfferRecord>& item, float x, float y);
    void ScaleToWidth(float width);
    void SetWidth(float width);  // keeps its height
    Vec2 GetSize() const;        // as it is seen

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnBought() override;
    void OnShopPanelClosed();

    void Refresh();
    void UpdateBackground();
    void UpdateIcon();
    void UpdateAmount();
    void ShowName();
    void UpdateDiscount();
    void UpdatePrice();
    void UpdateNumberLeft(int left);
    void UpdateTimeRemain();
    void Expire();

    Task<> CountdownToItemExpired(CancelSource& cancel, TimeSpan left);
    Task<> CountdownFreeReset(CancelSource& cancel);
    Task<> DownloadBannerData(CancelSource& cancel);
    void ShowBanner();
    void ShowContents();
    void ShowItemsInBox(const std::vector<Shared<ItemRecord>>& items);

    Ref<RectTransform> rectTransform;
    Vec2 size;
    std::vector<Shared<Texture>> goldIconSprites;  // by the size of the pack
    std::vector<Shared<Texture>> gemIconSprites;
    Ref<Shape> background;
    Paint backgroundSoldOut, backgroundFree, backgroundDailyOffer, backgroundLuckyBox, backgroundSupplies,
        backgroundGoldPack, backgroundGemTopUp;
    std::vector<Paint> backgroundsOfClasses;
    Ref<Image> light;                // behind the picture
    std::vector<Color> lightColors;  // by grade
    Ref<Image> itemIcon;
    Ref<Image> classIcon;  // who can use a weapon
    Ref<Text> amountText;
    Ref<Object> timeRemain;
    Ref<Text> timeRemainText;
    Ref<Object> discountX2;  // the first purchase gives twice as much
    std::string goldBonusColorg = "<color=#00bf1d> + {0}</color>";
    std::string gemBonusColor = "<color=#41FD5B> + {0}</color>";
    Ref<Text> itemNameText;
    Ref<Object> numberLeft;
    Ref<Text> numberLeftText;

    // Of banners
    Ref<Image> banner;
    Ref<Text> titleText;
    Ref<Text> priceBeforeDiscountText;
    Ref<RectTransform> itemPreviewScrollView;
    std::vector<float> itemPreviewScrollViewSize{0, 142, 294, 446, 500};  // widths by the number of cells
    Ref<RectTransform> itemPreviewContent;
    Ref<InventorySlotItem> itemPreviewTemplate;
    std::string bannerBaseUrl;
    std::vector<Ref<InventorySlotItem>> previewSlots;

    CancelSource bannerCancel, freeResetCancel, timeRemainCancel;
};
