/*
 * Draws an offer as a column card, a subscription card or a banner. Bind stops the countdowns of
 * the previous offer, stores the new record and either refreshes the parts at once or, for a
 * banner, first fetches its picture. The record is shared with the shop and other cards, so expiry
 * and free resets are written into it. Three cancel sources guard the tasks that outlast a call:
 * banner download, free reset and expiry countdown.
 */
#include "game/shop/shop_item.h"

#include "engine/data/format.h"
#include "game/common/common_utils.h"
#include "game/core/countdown.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/picture_cache.h"
#include "game/core/price_text.h"
#include "game/data/game_data.h"
#include "game/data/item_look.h"
#include "game/data/shop_records.h"
#include "game/data/weapon_kinds.h"
#include "game/net/network_manager.h"
#include "game/shop/box_contents.h"
#include "game/texts/item_information_sub_popup.h"
#include "game/texts/shop_panel.h"

COMPONENT(ShopItem, rectTransform, size, goldIconSprites, gemIconSprites, background, backgroundSoldOut,
          backgroundFree, backgroundDailyOffer, backgroundLuckyBox, backgroundSupplies, backgroundGoldPack,
          backgroundGemTopUp, backgroundsOfClasses, light, lightColors, itemIcon, classIcon, amountText,
          timeRemain, timeRemainText, discountX2, goldBonusColorg, gemBonusColor, itemNameText, numberLeft,
          numberLeftText, banner, titleText, priceBeforeDiscountText, itemPreviewScrollView,
          itemPreviewScrollViewSize, itemPreviewContent, itemPreviewTemplate)

namespace {

constexpr int mostLeftToTell = 5;

// For parts that some card templates don't have.
void Switch(const Ref<Object>& optional, bool on) {
    if (optional) optional->SetActive(on);
}

// An index out of range gets the nearest picture: with four pictures, 7 gives the last and -1 the
// first. The empty texture is static because a reference to it is returned.
const Shared<Texture>& PictureOf(const std::vector<Shared<Texture>>& packs, int index) {
    static const Shared<Texture> none;
    if (packs.empty()) return none;
    return packs[std::clamp(index, 0, static_cast<int>(packs.size()) - 1)];
}

std::string NameOf(const OfferRecord& offer) {
    std::string name;
    LocalizeSystem::TryGetItemName(offer.ResourceAssetId, name);
    return name;
}

}  // namespace

void ShopItem::OnCreated() {
    bannerBaseUrl = FirebaseManager::Config.ServerAsset + "/Banner/";
    GameEventHub::Register(GameEvent::Shop_Panel_Closed, {this, &ShopItem::OnShopPanelClosed});
}

// These tasks would otherwise go on writing to the card after the shop has closed.
void ShopItem::OnShopPanelClosed() {
    bannerCancel.Cancel();
    freeResetCancel.Cancel();
    timeRemainCancel.Cancel();
}

// Scales the whole card evenly and leaves size alone: with size.x 200 and width 300 the scale is
// 1.5, and GetSize then reports 300. size.x must not be 0.
void ShopItem::ScaleToWidth(float width) {
    const float scale = width / size.x;
    object->SetLocalScale({scale, scale, scale});
}

// Changes the unscaled width itself, so later calls of ScaleToWidth and GetSize start from the new
// value.
void ShopItem::SetWidth(float width) { rectTransform->size.x = size.x = width; }

Vec2 ShopItem::GetSize() const {
    const Vec3 scale = object->LocalScale();
    return {size.x * scale.x, size.y * scale.y};
}

void ShopItem::Bind(const Shared<OfferRecord>& item, float x, float y) {
    // Cards are used again for other offers, and an old countdown would write its time over the
    // new one.
    timeRemainCancel.Cancel();
    freeResetCancel.Cancel();
    shopItemData = item;
    rectTransform->anchoredPosition = {x, y};
    switch (shopItemType) {
        case ShopItemLayout::Banner:
            // A banner stays hidden until ShowItemsInBox turns it on, when picture and contents
            // are there; hence the return below, which skips the activation at the end.
            object->SetActive(false);
            bannerCancel.Cancel();
            DownloadBannerData(bannerCancel);
            return;
        case ShopItemLayout::Column_4:
        case ShopItemLayout::Column_3:
            Refresh();
            // Has to follow Refresh, because ShowName may take its text from what UpdateAmount
            // wrote.
            ShowName();
            break;
        case ShopItemLayout::Subscription:
            Refresh();
            ShowName();
            // The description takes the place of the amount that Refresh has just written.
            LocalizeSystem::TryGetItemDescription(item->ResourceAssetId, amountText->text);
            break;
        default:
            return object->SetActive(false);
    }
    object->SetActive(true);
}

// ---- Cards in columns

void ShopItem::Refresh() {
    // The order matters: UpdatePrice may paint the sold out background over the one chosen here,
    // and UpdateTimeRemain comes last because an expired offer overrides the price.
    UpdateBackground();
    UpdateIcon();
    UpdateAmount();
    UpdateDiscount();
    UpdatePrice();
    UpdateTimeRemain();
}

void ShopItem::UpdateBackground() {
    if (!background) return;
    const auto paintOf = [this](ShopTab tab) {
        switch (tab) {
            case ShopTab::Lucky_Box:
                return backgroundLuckyBox;
            case ShopTab::Supplies:
                return backgroundSupplies;
            case ShopTab::Gold_Pack:
                return backgroundGoldPack;
            case ShopTab::Gem_Top_Up:
                return backgroundGemTopUp;
            default:
                return backgroundDailyOffer;
        }
    };
    const auto user = ValueNamed<ClassType>(shopItemData->LI);  // of a set for one class
    // Class numbers begin at 1 and the list at 0. A paint for a class goes before the one for free
    // offers.
    if (user && !backgroundsOfClasses.empty())
        background->paint = backgroundsOfClasses.at(static_cast<int>(*user) - 1);
    else
        background->paint = shopItemData->FR ? backgroundFree : paintOf(shopItemData->ShopTab);
}

void ShopItem::UpdateIcon() {
    const auto& offer = *shopItemData;
    const bool isMoney = offer.ShopTab == ShopTab::Gold_Pack || offer.ShopTab == ShopTab::Gem_Top_Up;
    // Grades count from 1, and packs of money are treated as 5. The clamp keeps the index in the
    // list: with six colours, 0 gives the first and 9 the last.
    if (!lightColors.empty())
        light->color = lightColors[std::clamp<std::size_t>(isMoney ? 5 : offer.G, 1, lightColors.size()) - 1];
    itemIcon->sprite =
        offer.ShopTab == ShopTab::Gem_Top_Up  ? PictureOf(gemIconSprites, offer.GoldGemPackIconIndex)
        : offer.ShopTab == ShopTab::Gold_Pack ? PictureOf(goldIconSprites, offer.GoldGemPackIconIndex)
                                              : Texture::Load(ItemLook(offer.ResourceAssetId)->ItemIcon);
    if (!classIcon) return;
    // The icon is shown just for items that belong to a single class.
    const auto user = KindOf(SubTypeOf(static_cast<MainItemType>(offer.IT), offer.IST)).user;
    classIcon->object->SetActive(user != ClassType::All);
    if (user != ClassType::All)
        classIcon->sprite = Texture::Load(GameData::ClassDatas.at(static_cast<int>(user))->classIconSprite);
}

void ShopItem::UpdateAmount() {
    const auto& offer = *shopItemData;
    const auto units = CommonUtils::FormatNumber(offer.UN);
    const bool isGems = offer.ShopTab == ShopTab::Gem_Top_Up;
    if (!isGems && offer.ShopTab != ShopTab::Gold_Pack) {
        // For things that expire UN is a time in seconds; otherwise it is a number of pieces, so 3
        // becomes "3x".
        amountText->text =
            offer.UT == UnitType::Expires ? CommonUtils::FormatSecondsLeft(offer.UN, false) : units + "x";
        return;
    }
    const auto mark = isGems ? PriceText::gem : PriceText::gold;
    const auto& bonusFormat = isGems ? gemBonusColor : goldBonusColorg;
    // A doubled pack shows its own amount once more as the bonus.
    if (PriceText::IsDouble(offer)) {
        amountText->text = mark + units + Format(bonusFormat, units);
    } else if (!offer.DI || offer.RP == 0 || offer.RP == 100) {
        amountText->text = mark + units;
    } else {
        // UN already contains the bonus, and RP is the total in percent of the base. UN 1200 with
        // RP 120 shows 1000 plus 200. The base is rounded down and the bonus is the rest, so the
        // two still add up to UN. The 64-bit product keeps large amounts from overflowing.
        const int base = static_cast<int>(std::int64_t(offer.UN) * 100 / offer.RP);
        amountText->text = mark + CommonUtils::FormatNumber(base) +
                           Format(bonusFormat, CommonUtils::FormatNumber(offer.UN - base));
    }
}

/// Packs of money are called by their amount.
void ShopItem::ShowName() {
    const auto tab = shopItemData->ShopTab;
    // The amount moves into the name and its own text is emptied, so it isn't shown twice.
    // UpdateAmount must therefore run before each call: a second call without it would leave the
    // name empty as well.
    itemNameText->text = tab == ShopTab::Gold_Pack || tab == ShopTab::Gem_Top_Up
                             ? std::exchange(amountText->text, "")
                             : NameOf(*shopItemData);
}

void ShopItem::UpdateDiscount() {
    OfferCard::UpdateDiscount();
    Switch(discountX2, PriceText::IsDouble(*shopItemData));
}

void ShopItem::UpdatePrice() {
    const auto& offer = *shopItemData;
    // How many the player can still buy; 0 or less means sold out.
    const int left = offer.AC - offer.QT;
    UpdateNumberLeft(left);
    if (left >= 1) return ShowPrice();
    if (offer.FR && offer.ShopTab == ShopTab::Daily_Offer) {
        // Just the look changes, without the words "sold out", because the countdown writes the
        // time into the price text.
        priceLook->Show(PriceState::SoldOut);
        // OnBought can lead here again while an earlier countdown runs.
        freeResetCancel.Cancel();
        CountdownFreeReset(freeResetCancel);
        return;
    }
    ShowSoldOut();
    if (background) background->paint = backgroundSoldOut;
    if (offer.Type != ShopItemLayout::Subscription) return;
    // It runs for the buyer, and can be had again after that.
    const auto end = DateTime::Parse(offer.LB).value_or(DateTime()).Date() + TimeSpan::FromSeconds(offer.UN);
    // The end is counted from midnight of the day in LB, not from the hour: with 15:00 in LB and
    // UN 172800 it ends at 00:00 two days after that date.
    priceText->text = CommonUtils::FormatTimeLeft(end - NetworkManager::GetServerTime(), true);
}

void ShopItem::UpdateNumberLeft(int left) {
    // Large stocks aren't mentioned, nor is the single piece of a free offer. With AC 3 and QT 1
    // the card says 2; with AC 10 and QT 0 it says nothing.
    const bool isTold = left >= 1 && left <= mostLeftToTell && !(left == 1 && shopItemData->FR);
    Switch(numberLeft, isTold);
    if (numberLeft && isTold)
        numberLeftText->text = Format(LocalizeSystem::GetText(StringKey::Number_item_left), left);
}

void ShopItem::UpdateTimeRemain() {
    const auto end = DateTime::Parse(shopItemData->ET);
    // An offer without a readable end counts as seven days, which is just outside the range told
    // below, so it shows no time and doesn't expire.
    const auto left = end ? *end - NetworkManager::GetServerTime() : TimeSpan::FromDays(7);
    const bool isTold = left > TimeSpan() && left < TimeSpan::FromDays(7);
    timeRemain->SetActive(isTold);
    if (left <= TimeSpan()) return Expire();
    if (!isTold) return;
    // Under a day the clock runs each second. Otherwise whole days are written once: 3 days and 5
    // hours give 3.
    if (left < TimeSpan::FromDays(1)) {
        CountdownToItemExpired(timeRemainCancel, left);
    } else {
        timeRemainText->text =
            Format(LocalizeSystem::GetText(StringKey::Expiry_date_remain_more_day), left.Days());
    }
}

Task<> ShopItem::CountdownToItemExpired(CancelSource&, TimeSpan left) {
    for (Countdown countdown(left); countdown.Left() > TimeSpan(); co_await countdown.NextSecond())
        timeRemainText->text = countdown.Left().ToString("hh:mm:ss");
    timeRemain->SetActive(false);
    Expire();
}

// Marks the offer as used up in the shared record, so Click_BuyItem refuses it on other cards as
// well. The free reset is stopped first, or it could make the ended offer available again.
void ShopItem::Expire() {
    freeResetCancel.Cancel();
    shopItemData->QT = shopItemData->AC;
    Switch(numberLeft, false);
    ShowSoldOut();
    if (background) background->paint = backgroundSoldOut;
}

Task<> ShopItem::CountdownFreeReset(CancelSource&) {
    // Keeps the record for the whole wait, since the card may be bound to another one meanwhile.
    const auto offer = shopItemData;
    // The next free piece comes a full day after the time in LB, not at midnight: taken at 14:00,
    // it is back at 14:00 the next day.
    const auto next = DateTime::Parse(offer->LB).value_or(DateTime()) + TimeSpan::FromDays(1);
    for (Countdown countdown(next); countdown.Left() > TimeSpan(); co_await countdown.NextSecond())
        priceText->text = R"(<sprite="sprite_assets" name="clock">)" + countdown.Left().ToString("hh:mm:ss");
    offer->ResetFreeItem();
    // If the record is still sold out, UpdatePrice would start this countdown again with no time
    // left, over and over.
    if (!PriceText::IsSoldOut(*offer)) UpdatePrice();
}

/// Another card of the same pack may have sold it: only the first purchase brings twice as many gems.
void ShopItem::OnEnabled() {
    // A card can be enabled before its first Bind, when it has no record yet.
    if (shopItemData && shopItemData->ShopTab == ShopTab::Gem_Top_Up) OnBought();
}

void ShopItem::OnBought() {
    // A gem pack may have lost its doubling with this purchase, so badge, amount and name are made
    // again before the price.
    if (shopItemData->ShopTab == ShopTab::Gem_Top_Up) {
        UpdateDiscount();
        UpdateAmount();
        ShowName();
    }
    UpdatePrice();
}

// ---- Banners

Task<> ShopItem::DownloadBannerData(CancelSource&) {
    // The record is held across the wait, so the picture is stored with the offer it was fetched
    // for.
    const auto offer = shopItemData;
    // The picture is kept in the record, so binding the offer again needs no second fetch.
    if (!offer->shopBackground) {
        const auto fetching = PictureCache::Get(Join(bannerBaseUrl, std::to_string(offer->SID), "/shop.png"));
        offer->shopBackground = co_await fetching;
    }
    ShowBanner();
}

void ShopItem::ShowBanner() {
    const auto& offer = *shopItemData;
    banner->object->SetActive(bool(offer.shopBackground));  // without it the card has a ground of its own
    banner->sprite = offer.shopBackground;
    titleText->text = NameOf(offer);
    UpdatePrice();
    // Follows UpdatePrice, because an expired offer must replace the price with the sold out look.
    UpdateTimeRemain();
    UpdateDiscount();
    const auto before = PriceText::BeforeDiscount(offer);
    priceBeforeDiscountText->text = before.empty() ? "" : Join("<s>", before, "</s>");
    ShowContents();
}

void ShopItem::ShowContents() {
    const auto offer = shopItemData;
    // A box is shown as itself, not by what may come out of it. For other offers the contents are
    // used if known and requested if not.
    if (IsBox(*offer)) return ShowItemsInBox({offer->Information});
    if (!offer->ItemsInBox.empty()) return ShowItemsInBox(offer->ItemsInBox);
    const auto show = [this, offer] {
        // The card may have been given another offer before the answer came; its previews must not
        // be replaced by those of the old one.
        if (offer == shopItemData) ShowItemsInBox(offer->ItemsInBox);
    };
    RequestBoxContents(offer, {this, show});
}

void ShopItem::ShowItemsInBox(const std::vector<Shared<ItemRecord>>& items) {
    ShowPreviews(items, previewSlots, itemPreviewTemplate, itemPreviewContent);
    // The list holds a width for each number of items from 0 up, and its last entry serves for
    // larger numbers: with five entries, seven items use entry 4. The check for an empty list
    // keeps size() - 1 from wrapping round.
    if (!itemPreviewScrollViewSize.empty())
        itemPreviewScrollView->size.x =
            itemPreviewScrollViewSize[std::min(items.size(), itemPreviewScrollViewSize.size() - 1)];
    object->SetActive(true);
}
