/*
 * Shows one shop offer, sends the purchase and deals with the answer. Show draws the heading
 * through ShowOffer and the lower part through ShowBody, which may have to wait for details from
 * the server; a free offer skips both and goes straight to BuyItem. The reply either closes the
 * popup and reveals the goods or reports the failure. Since a reconnect replaces the shop's
 * records, shopItemData is looked up again through EntryNow, and late answers are compared with it
 * before they are drawn.
 */
#include "game/inventory/confirm_buy_item_popup.h"

#include "engine/data/format.h"
#include "game/common/common_utils.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/price_text.h"
#include "game/data/item_look.h"
#include "game/data/reasons.h"
#include "game/data/shop_records.h"
#include "game/inventory/item_details.h"
#include "game/inventory/item_texts.h"
#include "game/inventory/shortage.h"
#include "game/net/network_manager.h"
#include "game/shop/monetization_manager.h"
#include "game/shop/monetization_popup.h"
#include "game/shop/purchase_reveal.h"
#include "game/startup/game_manager.h"
#include "game/texts/item_details.h"
#include "game/texts/item_information_sub_popup.h"
#include "game/texts/network_error_code.h"
#include "game/ui/ui_manager.h"

COMPONENT(ConfirmBuyItemPopup, content, ground, titleText, amountText, itemIcon, goldIconSprites,
          gemIconSprites, buyButton, priceText, itemInformation, descriptionText, defaultDescriptionFormat,
          ringGemDescriptionFormat, wingDescriptionFormat, itemDescriptionFormat, boxPreview, Click_BuyItem,
          Click_ClosePopup)

namespace {

// Currency shows an amount, doubled while the offer counts double: 500 units read as 1000. Things
// that expire show their units as a span of seconds, and the rest a count such as 5x.
std::string UnitsOf(const OfferRecord& offer) {
    if (offer.Information->MainItemType == MainItemType::Currency)
        return CommonUtils::FormatNumber(PriceText::IsDouble(offer) ? 2 * offer.UN : offer.UN);
    return offer.UT == UnitType::Expires ? CommonUtils::FormatSecondsLeft(offer.UN, false)
                                         : CommonUtils::FormatNumber(offer.UN) + "x";
}

/// The server has told what it is, or what it holds.
bool IsDescribed(const OfferRecord& offer) {
    return BoxPreview::IsFor(offer) ? !offer.ItemsInBox.empty()
                                    : offer.Information->IsGetSecondaryInformation;
}

}  // namespace

void ConfirmBuyItemPopup::OnEnabled() {
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &ConfirmBuyItemPopup::OnReconnected});
}

// Takes the same object and method pair as in OnEnabled, so that the popup hears of reconnects
// just while it is enabled.
void ConfirmBuyItemPopup::OnDisabled() {
    GameEventHub::Unregister(GameEvent::Reconnect_Done, {this, &ConfirmBuyItemPopup::OnReconnected});
}

void ConfirmBuyItemPopup::Show(bool, Any data, Callback<Any> onClosed, bool dim) {
    // Read before data is moved into the base call below.
    shopItemData = data.As<OfferRecord>();
    isAsked = false;
    const bool isFree = shopItemData->FR;
    // A free offer opens without dimming and with its content hidden, but it does open: the popup
    // has to be there to receive the reply and to be closed by it.
    GamePopup::Show(false, std::move(data), std::move(onClosed), dim && !isFree);
    content->SetActive(!isFree);
    if (isFree) return BuyItem();
    ShowOffer();
    ShowBody();
}

void ConfirmBuyItemPopup::ShowOffer() {
    const auto& offer = *shopItemData;
    std::string name;
    LocalizeSystem::TryGetItemName(offer.ResourceAssetId, name);
    titleText->text = name;
    amountText->text = UnitsOf(offer);
    priceText->text = PriceText::Of(offer);
    ground->SetGrade(offer.G);
    const bool isGold = offer.ShopTab == ShopTab::Gold_Pack, isGems = offer.ShopTab == ShopTab::Gem_Top_Up;
    if (isGold || isGems) {
        const auto& packs = isGold ? goldIconSprites : gemIconSprites;
        // An index past the end takes the last picture: with 6 pictures, index 9 becomes 5. The
        // list must not be empty, since size() - 1 would wrap round.
        itemIcon->sprite = packs.at(std::clamp<std::size_t>(offer.GoldGemPackIconIndex, 0, packs.size() - 1));
    } else {
        itemIcon->sprite = Texture::Load(ItemLook(offer.ResourceAssetId)->ItemIcon);
    }
}

void ConfirmBuyItemPopup::ShowBody() {
    itemInformation->SetActive(false);
    boxPreview->Hide();
    // Must come before the box preview, which hides the button again for a pack whose contents are
    // unknown.
    buyButton->SetActive(true);
    const auto& offer = shopItemData;
    if (BoxPreview::IsFor(*offer)) return boxPreview->Show(offer, buyButton);
    const auto& item = offer->Information;
    if (item->IsGetSecondaryInformation) return ShowDescription();
    LoadItemDetails(item, {this, [this, offer](bool isKnown) {
                               // By the time the details arrive the popup may show another offer,
                               // or a reconnect may have replaced the record; then this answer is
                               // dropped.
                               if (isKnown && offer == shopItemData) ShowDescription();
                           }});
}

// ---- One thing

void ConfirmBuyItemPopup::ShowDescription() {
    // Comes first because GetDescription reads ItemDescription from the record.
    shopItemData->Information->GetItemNameAndDescription();
    itemInformation->SetActive(true);
    descriptionText->text = GetDescription();
    if (shopItemData->Information->IsLockByClassType(*NetworkManager::PlayerData))
        descriptionText->text +=
            Join("\n\n<color=#C92A36>", LocalizeSystem::GetText(StringKey::Error_Code_24), "</color>");
}

// Each special format gets a title as {0}, a value as {1} and the description as {2}. Items
// without a restore text and wings without a flying time fall through to the default format, where
// {0} is the description itself.
std::string ConfirmBuyItemPopup::GetDescription() const {
    const auto& item = *shopItemData->Information;
    const auto describe = [&](const std::string& format, TextKey title, const std::string& value) {
        return Format(format, LocalizeSystem::GetText(title), value, item.ItemDescription);
    };
    const auto restores = GetRestoreText(item), flyingTime = GetFlyingTimeText(item);
    if (item.MainItemType == MainItemType::Items && !restores.empty())
        return describe(itemDescriptionFormat, StringKey::Restore_title, restores);
    if (item.MainItemType == MainItemType::Wings && !flyingTime.empty())
        return describe(wingDescriptionFormat, StringKey::Flying_time_title, flyingTime + "s");
    if (item.MainItemType == MainItemType::Rings || item.MainItemType == MainItemType::Gems)
        return describe(ringGemDescriptionFormat, StringKey::ItemStatsKey_Bonus, GetBonusText(item));
    return Format(defaultDescriptionFormat, item.ItemDescription);
}

std::string ConfirmBuyItemPopup::GetBonusText(const ItemRecord& item) {
    std::string lines;
    for (const auto& [key, value] : item.ItemPluses) {
        // The line break goes in front of every line but the first, so two bonuses give two lines
        // and no empty one at the end. The key serves both as the sprite name and for looking up
        // the bonus name.
        lines += Format(R"({0}<sprite="sprite_assets" name="{1}">{2}: +{3})", lines.empty() ? "" : "\n", key,
                        GetBonusName(key), value);
    }
    return lines;
}

// ---- Buying

void ConfirmBuyItemPopup::Click_BuyItem() { BuyItem(); }

// Called by the button and, for free offers, by Show. A paid offer must be in gold or gems and
// have a price before anything is sent; a free one skips these checks.
void ConfirmBuyItemPopup::BuyItem() {
    const auto& offer = *shopItemData;
    if (!offer.FR) {
        const bool isGems = offer.CU == OfferRecord::paidInGems;
        if (!isGems && offer.CU != OfferRecord::paidInGold) return;
        int price = 0;
        if (!PriceText::TryGetPrice(offer, price)) return Hide(nullptr);
        const auto balance = isGems ? GameManager::GemBalance : NetworkManager::PlayerData->G;
        if (balance < price) {
            // Asks for the difference: at a price of 300 and a balance of 120 it is 180. A balance
            // equal to the price is enough and does not get here.
            return OfferMissing(isGems ? ShopTab::Gem_Top_Up : ShopTab::Gold_Pack, price - balance, "",
                                {this, [this] { Hide(nullptr); }});
        }
    }
    // Set before sending, so that OnReconnected can tell a pending purchase from an offer that is
    // just being looked at.
    isAsked = true;
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::Purchase, PurchaseRequest{.I = offer.ID},
                                               {this, &ConfirmBuyItemPopup::OnBuyItemReply}, 5, 1);
}

// Also handed to TellPurchaseFailure below, so it can run more than once for one purchase and must
// work from the state as it is now.
void ConfirmBuyItemPopup::OnBuyItemReply(int, int result) {
    GameManager::ShowLoading(false);
    isAsked = NetworkManager::IsUnanswered(result);
    // The shop may have been loaded anew since the request; success has to be booked on the record
    // that the shop uses now.
    shopItemData = MonetizationManager::EntryNow(shopItemData);
    if (result == 0 || result == Reason::GoodsInMail) {
        shopItemData->BuyItemSuccess();
        // The popup is hidden before the reveal, yet shopItemData must stay set: OnRewardsClosed
        // still reads it.
        Hide(nullptr);
        return RevealPurchase(shopItemData, "ConfirmBuyItemPopup",
                              {this, &ConfirmBuyItemPopup::OnRewardsClosed});
    }
    TellPurchaseFailure(*shopItemData, result, {this, &ConfirmBuyItemPopup::OnBuyItemReply});
    // After this result the popup stays even for a free offer, as a later answer still needs it. A
    // paid offer stays open after any failure.
    const bool mayStillCome = result == NetworkManager::ServerNotRespondCode;
    if (!content->IsSwitchedOn() && !mayStillCome)
        Hide(nullptr);  // a free thing has nothing to try again with
}

/// Leads back to what the player wanted money or supplies for.
void ConfirmBuyItemPopup::OnRewardsClosed() {
    if (shopItemData->ShopTab == ShopTab::Recommended)
        GameEventHub::Trigger(GameEvent::Buy_ShopItem_Banner_Done);
    MonetizationPopup::ReturnAfterPurchase();
}

// ---- Leaving

/// The shop was loaded anew, and what was asked for is never answered.
void ConfirmBuyItemPopup::OnReconnected() {
    // The old record is kept for the check below. If it was not described yet, its pending answer
    // no longer matches shopItemData and would be dropped, so ShowBody has to start again with the
    // new record. A body already drawn is left alone.
    const auto before = std::exchange(shopItemData, MonetizationManager::EntryNow(shopItemData));
    if (isAsked) {
        MonetizationManager::Instance->ClearOfferQueue();
        return Hide(nullptr);
    }
    ShowOffer();
    if (!IsDescribed(*before)) ShowBody();
}

void ConfirmBuyItemPopup::Click_ClosePopup() {
    // Turning the offer down also clears the offer queue, here and on a tap beside the popup;
    // closing after a successful purchase leaves the queue as it is.
    MonetizationManager::Instance->ClearOfferQueue();
    Click_DefaultClosePopup();
}

void ConfirmBuyItemPopup::Click_BackgroundPopup() {
    MonetizationManager::Instance->ClearOfferQueue();
    Close(true);
}
