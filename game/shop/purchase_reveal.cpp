#include "game/shop/purchase_reveal.h"

#include "game/core/localize_system.h"
#include "game/net/network_manager.h"
#include "game/rewards/gacha_box_panel.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/shop/box_contents.h"
#include "game/startup/change_scene_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

namespace {

/// The things are dealt out to the boxes evenly, in their order.
GachaBoxPanelData BoxesOf(const Data7& offer, const std::vector<Shared<Data3>>& items) {
    GachaBoxPanelData boxes;
    const auto perBox = items.size() / std::max(offer.UN, 1);
    for (int i = 0; i < offer.UN; ++i) {
        const auto first = items.begin() + i * perBox;
        boxes.entries.push_back({.boxItem = offer.Information, .itemDatas = {first, first + perBox}});
    }
    return boxes;
}

}  // namespace

void RevealPurchase(const Shared<Data7>& offer, const std::string& sourceName,
                    const Callback<Any>& onClosed) {
    const auto& reply = NetworkManager::Instance->PurchaseRespondData;
    if (!reply || reply->I.empty()) {
        onClosed(nullptr);
    } else if (IsBox(*offer)) {
        UiManager::Instance->ShowPopup<GachaBoxPanel>(
            {.data = BoxesOf(*offer, reply->I), .closeCallback = onClosed});
    } else {
        UiManager::Instance->ShowPopup<ReceiveGiftPanel>(
            {.data = ReceiveGiftData{.itemDatas = reply->I, .sourceName = sourceName},
             .closeCallback = onClosed});
    }
}

void TellPurchaseFailure(int resultCode) {
    ConfirmPopupData data{.content = LocalizeSystem::GetText(StringKey::Error_Code__100)};
    if (resultCode < 0) data.onConfirm = &ChangeSceneManager::BackToStart;
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = data});
}
