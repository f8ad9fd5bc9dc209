/*
 * Follows up a purchase after the server's reply. RevealPurchase takes the items from
 * PurchaseRespondData and shows them in a box panel or a gift panel, then runs the caller's
 * callback. TellPurchaseFailure turns a result code into a toast or a popup and, for a sold out
 * offer, brings the local record into line.
 */
#include "game/shop/purchase_reveal.h"

#include "game/core/localize_system.h"
#include "game/core/price_text.h"
#include "game/data/reasons.h"
#include "game/net/network_manager.h"
#include "game/rewards/full_inventory.h"
#include "game/rewards/gacha_box_panel.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/shop/box_contents.h"
#include "game/startup/lost_reply.h"
#include "game/texts/network_error_code.h"
#include "game/texts/toast_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

namespace {

/// The things are dealt out to the boxes evenly, in their order.
GachaBoxPanelData BoxesOf(const OfferRecord& offer, const std::vector<Shared<ItemRecord>>& items) {
    GachaBoxPanelData boxes;
    // The maximum prevents a division by zero when UN is 0; the loop then adds no box. Six items
    // in three boxes make two each: places 0-1, 2-3 and 4-5.
    const auto perBox = items.size() / std::max(offer.UN, 1);
    for (int i = 0; i < offer.UN; ++i) {
        const auto first = items.begin() + i * perBox;
        boxes.entries.push_back({.boxItem = offer.Information, .itemDatas = {first, first + perBox}});
    }
    return boxes;
}

}  // namespace

void RevealPurchase(const Shared<OfferRecord>& offer, const std::string& sourceName,
                    const Callback<Any>& onClosed) {
    // The caller's callback comes after the word about the inventory, so whatever it opens follows
    // that.
    const auto finish = [onClosed](const Any& result) {
        TellOfFullInventory();
        onClosed(result);
    };
    // A free function has no object to bind the callback to, so the NetworkManager serves as its
    // owner.
    const Callback<Any> onSeen{NetworkManager::Instance, finish};
    const auto& reply = NetworkManager::Instance->PurchaseRespondData;
    if (!reply || reply->I.empty()) {
        // With nothing to show, the closing step still runs, so a caller waiting for onClosed
        // isn't left hanging.
        onSeen(nullptr);
    } else if (IsBox(*offer)) {  // which tells of a full inventory itself
        // Gets onClosed itself instead of onSeen, or the player would be told of the full
        // inventory twice.
        UiManager::Instance->ShowPopup<GachaBoxPanel>(
            {.data = BoxesOf(*offer, reply->I), .closeCallback = onClosed});
    } else {
        UiManager::Instance->ShowPopup<ReceiveGiftPanel>(
            {.data = ReceiveGiftData{.itemDatas = reply->I, .sourceName = sourceName},
             .closeCallback = onSeen});
    }
}

void TellPurchaseFailure(OfferRecord& offer, int resultCode, const NetworkMessageHandler& onReply) {
    switch (resultCode) {
        case NetworkManager::SocketNotOpenCode:  // the popup that tells of the loss leads back
            RevealAfterLoss();
            return;
        case 39:
        case 40:  // two more ways of saying it
        case static_cast<int>(Reason::SoldOut):
            // It was bought on another device, or the reply was lost.
            while (offer.FR && !PriceText::IsSoldOut(offer)) offer.BuyItemSuccess();
            // Cards count what is left as AC - QT, so this brings it to 0: with AC 3 and QT 1, QT
            // becomes 3. The record is shared, so other cards holding it see the same.
            offer.QT = offer.AC;
            return ToastManager::Say(StringKey::Toast_item_sold_out);
        case static_cast<int>(Reason::CannotPay):
            // The currency of the offer decides which shortage is named.
            return ToastManager::Say(offer.CU == OfferRecord::paidInGems ? StringKey::Toast_not_enough_gem
                                                                         : StringKey::Toast_not_enough_gold);
        default:
            // The handler is passed along for an answer that still arrives. The notice keeps what
            // TakeIfLate has set up, except for its text, which is replaced below.
            auto notice = TakeIfLate(NetworkKey::Purchase, resultCode, &SessionData::PurchaseRespondData,
                                     onReply, ReadAnewIfLost(resultCode));
            notice.content = LocalizeSystem::GetText(StringKey::Error_Code__100);
            UiManager::Instance->ShowPopup<ConfirmPopup>({.data = std::move(notice)});
    }
}
