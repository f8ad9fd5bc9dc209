/*
 * Confirms an action on the picked inventory items, sends it and applies the result to the local
 * character. Show chooses texts, list, price and action by the inventory mode; Click_Confirm runs
 * that action, which sends the item ids through Send. Each reply handler changes local records
 * after the server has agreed, so a refusal leaves them untouched. The items, their ids and the
 * gold sum are fixed in Show and used again by the handlers, so they must not change in between.
 */
#include "game/inventory/confirm_select_item_popup.h"

#include "engine/data/format.h"
#include "engine/text/rich_text.h"
#include "game/common/common_utils.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/user_setting_manager.h"
#include "game/data/inventory_records.h"
#include "game/data/reasons.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/equipment.h"
#include "game/inventory/inventory_panel.h"
#include "game/net/network_manager.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/confirm_select_item_popup.h"
#include "game/texts/toast_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/toast_manager.h"
#include "rules/rewards.h"

COMPONENT(ConfirmSelectItemPopup, titleText, inventorySlotItem, deleteItem, itemsDeletedScrollView,
          goldRecoveredText, repairItem, itemsRepairScrollView, repairRequireText, shareItem,
          itemsShareScrollView, shareRequireText, receiveItem, receiveItemDescriptionText,
          itemsReceiveScrollView, Click_Confirm, Click_Cancel)

namespace {

constexpr float replySeconds = 5;

std::string GoldText(int amount) {
    return R"(<sprite="sprite_assets" name="gold">)" + CommonUtils::FormatNumber(amount);
}

}  // namespace

void ConfirmSelectItemPopup::Show(bool, Any data, Callback<Any> onClosed, bool dim) {
    // Passes a copy of data, because the items are still read from it below.
    GamePopup::Show(false, data, std::move(onClosed), dim);
    const auto mode = InventoryPanel::Mode;
    character = NetworkManager::PlayerData;
    items.clear();
    if (const auto picked = data.As<Items>()) items = *picked;
    // The connection may have been lost as the player was to be asked: then all things were loaded anew.
    const auto isThere = [this](const Shared<ItemRecord>& item) {
        // Compares the shared pointers, not ids: after a reload the same item is a new object, and
        // changing the old one would not reach the character.
        return std::ranges::count(ItemsOf(*character, item->InventoryTab), item) > 0;
    };
    if (mode == InventoryActionMode::Normal || !std::ranges::all_of(items, isThere)) return Hide(false);
    // Stands until one of the modes below puts its own action here.
    confirmAction = {this, [this] { Close(true); }};
    goldAmount = 0;

    // Sets up one mode's group and tells whether it is the current one. It has to be called for
    // every mode, since the call for a mode that is not current is what hides that group. Without
    // a price function the sum stays 0; prices of 120 and 80 give 200.
    const auto begin = [&](InventoryActionMode wanted, const Ref<Object>& group, TextKey title,
                           const Ref<ScrollView>& list, void (ConfirmSelectItemPopup::*action)(),
                           int (*price)(const ItemRecord& item)) {
        group->SetActive(mode == wanted);
        if (mode != wanted) return false;
        titleText->text = LocalizeSystem::GetText(title);
        BuildPreviewCells(list->content);
        list->SetPosition({0, 0});  // at the first one, also after many others
        for (const auto& item : items) goldAmount += price ? price(*item) : 0;
        confirmAction = {this, action};
        return true;
    };
    if (begin(InventoryActionMode::Delete_Item, deleteItem, StringKey::Delete_item_title,
              itemsDeletedScrollView, &ConfirmSelectItemPopup::SendDeleteRequest, SellPrice)) {
        // One tab stands for the whole selection, because it decides the single message key in
        // SendDeleteRequest; the items must therefore not mix outfits with other things.
        deleteTab = items.empty() ? InventoryTab::None : items.front()->InventoryTab;
        goldRecoveredText->text = GoldText(goldAmount);
    }
    if (begin(InventoryActionMode::Repair_Item, repairItem, StringKey::Repair_item_title,
              itemsRepairScrollView, &ConfirmSelectItemPopup::SendRepairRequest, RepairPrice))
        repairRequireText->text =
            Format(LocalizeSystem::GetText(StringKey::Repair_item_require), GoldText(goldAmount));
    if (begin(InventoryActionMode::Share_Item, shareItem, StringKey::Share_item_title, itemsShareScrollView,
              &ConfirmSelectItemPopup::SendShareRequest, ShareFee))
        shareRequireText->text =
            Format(LocalizeSystem::GetText(StringKey::Share_item_require), GoldText(goldAmount));
    if (begin(InventoryActionMode::Receive_Item, receiveItem, StringKey::Receive_item_title,
              itemsReceiveScrollView, &ConfirmSelectItemPopup::SendReceiveRequest, nullptr))
        receiveItemDescriptionText->text =
            Format(LocalizeSystem::GetText(StringKey::Receive_item_description), EscapeTags(character->N));
}

// The same cells serve all four lists. With 5 cells from an earlier call and 2 items now, cells 0
// and 1 are moved here and filled again, and cells 2 to 4 are hidden. It also rebuilds itemIds,
// which Send puts into the request.
void ConfirmSelectItemPopup::BuildPreviewCells(const Ref<RectTransform>& content) {
    itemIds.clear();
    for (std::size_t i = 0; i < items.size(); ++i) {
        itemIds.push_back(items[i]->PIID);
        if (i == previewCells.size())
            previewCells.push_back(
                Clone(inventorySlotItem->object, content->object)->Get<InventorySlotItem>());
        // A reused cell may still hang in another mode's list; its scale is reset after the move.
        previewCells[i]->object->SetParent(content->object);
        previewCells[i]->object->SetLocalScale({1, 1, 1});
        previewCells[i]->Init(static_cast<int>(i), items[i], {}, ItemInformationMode::Preview_Item);
    }
    for (std::size_t i = items.size(); i < previewCells.size(); ++i)
        previewCells[i]->object->SetActive(false);
}

void ConfirmSelectItemPopup::Click_Confirm() {
    std::exchange(confirmAction, {})();  // a second tap does nothing
}

void ConfirmSelectItemPopup::Click_Cancel() { Hide(false); }

// ---- Asking the server

template <class Request, class Reply>
void ConfirmSelectItemPopup::Send(MessageKey<Request, Reply> key,
                                  void (ConfirmSelectItemPopup::*onReply)(int key, int resultCode)) {
    // Stays up until the reply, so every handler has to take it down: through IsRefused, or by
    // itself if it returns earlier.
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SendDataToServer(key, Request{.Items = itemIds}, {this, onReply}, replySeconds,
                                               1);
}

void ConfirmSelectItemPopup::SendDeleteRequest() {
    const bool isAvatar = deleteTab == InventoryTab::Avatar;
    Send(isAvatar ? NetworkKey::DeleteSharedItems : NetworkKey::DeleteItems,
         &ConfirmSelectItemPopup::OnDeleteReply);
}

void ConfirmSelectItemPopup::SendRepairRequest() {
    Send(NetworkKey::RepairItems, &ConfirmSelectItemPopup::OnRepairReply);
}

void ConfirmSelectItemPopup::SendShareRequest() {
    Send(NetworkKey::ShareItems, &ConfirmSelectItemPopup::OnShareReply);
}

void ConfirmSelectItemPopup::SendReceiveRequest() {
    Send(NetworkKey::TakeBackItems, &ConfirmSelectItemPopup::OnReceiveReply);
}

// ---- What it has answered

/// Then nobody knows what the server has: the game begins anew.
bool ConfirmSelectItemPopup::IsRefused(int key, int resultCode) {
    // Runs on success too, which is why handlers call this before anything else, even when they
    // expect no error.
    GameManager::ShowLoading(false);
    if (resultCode != 0) {
        NetworkManager::ShowErrorPopup(key, resultCode,
                                       ConfirmPopupData{.onConfirm = &ChangeSceneManager::BackToStart});
    }
    return resultCode != 0;
}

void ConfirmSelectItemPopup::OnDeleteReply(int key, int resultCode) {
    if (IsRefused(key, resultCode)) return;
    for (const auto& item : items) {
        // Others may still hold this shared record after it leaves the list; the flag tells them,
        // and AvatarSlotItem::Refresh hides its cell because of it.
        item->IsDeleted = true;
        character->RemoveWeaponSkin(item->PIID, -1);
        std::erase(ItemsOf(*character, item->InventoryTab), item);
    }
    Hide(true);
}

void ConfirmSelectItemPopup::OnRepairReply(int key, int resultCode) {
    if (IsRefused(key, resultCode)) return;
    for (const auto& item : items) item->DUR = 100;
    // Worn things are matched by id, as their records need not be the same objects as the picked
    // ones. 100 is also the value from which an outfit cell no longer offers itself for repair.
    for (const auto& worn : character->WE) {
        if (std::ranges::count(itemIds, worn->PIID) > 0) worn->DUR = 100;
    }
    character->AddGold(-goldAmount);
    Hide(true);
}

/// The server counts them, too, also those whose answer was lost.
static void CountShares(int total) {
    auto& settings = *UserSettingManager::Current;
    settings.LTS = CommonUtils::FormatDate(NetworkManager::GetServerTime(), "yyyy-MM-dd HH:mm:ss");
    settings.NSPD = total;
    SaveLoadData::Save(1);
}

void ConfirmSelectItemPopup::OnShareReply(int key, int resultCode) {
    // Must be caught before IsRefused, which would send the player back to the start. The local
    // count is set to the configured maximum, so it agrees with the server that the day's shares
    // are used up.
    if (resultCode == Reason::CannotDoNow) {
        GameManager::ShowLoading(false);
        const int most = RemoteConfigManager::Config->NSPD;
        CountShares(most);
        ToastManager::Say(StringKey::Toast_share_max_per_day, most, 3);
        return Hide(false);
    }
    if (IsRefused(key, resultCode)) return;
    for (const auto& item : items) {
        // Has to happen before InventoryTab changes below, since that field says which list the
        // item is in.
        std::erase(ItemsOf(*character, item->InventoryTab), item);
        item->PI = character->Id;
        item->NicknameCharacterShare = character->N;
        item->ISS = true;
        item->InventoryTab = item->GetInventoryTab();
        auto& shared = ItemsOf(*character, item->InventoryTab);
        // Taken before the item is added: in a tab of 4 it gets 5, and the next one 6.
        item->SEQ = static_cast<int>(shared.size()) + 1;
        shared.push_back(item);
    }
    // With 3 shares counted and 2 items sent, the new total is 5.
    CountShares(UserSettingManager::Current->NSPD + static_cast<int>(items.size()));
    Hide(true);
}

void ConfirmSelectItemPopup::OnReceiveReply(int key, int resultCode) {
    if (IsRefused(key, resultCode)) return;
    // Names the Share list outright instead of going by each item's own InventoryTab.
    for (const auto& item : items) std::erase(ItemsOf(*character, InventoryTab::Share), item);
    Hide(true);
}
