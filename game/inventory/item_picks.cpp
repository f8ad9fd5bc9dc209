/*
 * Keeps the items picked for one action and the bar that shows their number, their cost and the
 * fitting button. Begin chooses the action and starts with an empty list, and End empties it and
 * hides the bar. Add does not check anything itself, so MayAdd has to be asked before it. Every
 * change of the list during an action ends in Show, which rebuilds the bar from the mode and the
 * items.
 */
#include "game/inventory/item_picks.h"

#include "engine/data/format.h"
#include "game/common/common_utils.h"
#include "game/core/localize_system.h"
#include "game/core/price_text.h"
#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/equipment.h"
#include "game/net/network_manager.h"
#include "game/texts/inventory_panel.h"
#include "game/texts/item_details.h"
#include "game/texts/toast_manager.h"
#include "game/ui/toast_manager.h"
#include "rules/rewards.h"

COMPONENT(ItemPicks, bottomTitleBg, bottomTitleBgColors, bottomTitleText, bottomTitleIcon,
          bottomTitleIconSprites, bottomContentText, confirmDeleteButton, confirmRepairButton,
          quickRepairButton, confirmShareButton, confirmReceiveButton)

void ItemPicks::Begin(InventoryActionMode wanted) {
    mode = wanted;
    items.clear();
    const int today = RemoteConfigManager::Config->NSPD - UserSettingManager::Current->NSPD;
    // The smaller number wins: with 6 left by the first and room for 3, the limit is 3. It stays
    // fixed until the next Begin.
    shareLimit = std::min(today, RoomIn(InventoryTab::Share));

    constexpr TextKey titles[] = {StringKey::Bottom_title_delete, StringKey::Bottom_title_repair,
                                  StringKey::Bottom_title_share, StringKey::Bottom_title_receive};
    // Delete_Item gives 0, Repair_Item 1, Share_Item 2 and Receive_Item 3, so titles, paints and
    // icons must follow the order of the enum. Only these four modes may be passed; for None or
    // Normal the index is negative and at() throws.
    const auto look = static_cast<int>(mode) - static_cast<int>(InventoryActionMode::Delete_Item);
    object->SetActive(true);
    bottomTitleBg->paint = bottomTitleBgColors.at(look);
    bottomTitleText->text = LocalizeSystem::GetText(titles[look]);
    bottomTitleIcon->sprite = bottomTitleIconSprites.at(look);
    Show();
}

void ItemPicks::End() {
    mode = InventoryActionMode::None;
    items.clear();
    object->SetActive(false);
}

// ---- Picking

int ItemPicks::RoomIn(InventoryTab tab) const {
    auto& hero = *NetworkManager::PlayerData;
    // With 30 active slots and 28 things in the tab there is room for 2.
    return hero.NumberInventorySlotActive[tab] - static_cast<int>(ItemsOf(hero, tab).size());
}

bool ItemPicks::MayAdd(const ItemRecord& item) const {
    if (mode == InventoryActionMode::Share_Item && std::ssize(items) >= shareLimit) {
        // The limit has two possible causes. The room is counted anew to name the right one, and a
        // full tab is named first when both apply.
        const bool isFull = std::ssize(items) >= RoomIn(InventoryTab::Share);
        ToastManager::Say(isFull ? StringKey::Toast_share_tab_is_full
                                 : StringKey::Toast_cannot_select_share_item_more);
        return false;
    }
    const auto tab = item.GetInventoryTabAfterReceive();
    // Picks may go to different tabs, so only those bound for the same tab as this item use up its
    // room. With room for 2 and two such picks a third is refused, while an item for another tab
    // may still be added.
    const auto goesThere = [&](const auto& other) { return other->GetInventoryTabAfterReceive() == tab; };
    if (mode == InventoryActionMode::Receive_Item && std::ranges::count_if(items, goesThere) >= RoomIn(tab)) {
        ToastManager::Say(StringKey::Toast_cannot_receive_item_at_tab,
                          LocalizeSystem::GetTextByName(Join("Main_Item_Type_", NameOf(tab))));
        return false;
    }
    return true;
}

void ItemPicks::Add(const Shared<ItemRecord>& item) {
    items.push_back(item);
    Show();
}

bool ItemPicks::Drop(const Shared<ItemRecord>& item) {
    // Nothing was removed, so the bar is still right and is not redrawn.
    if (std::erase(items, item) == 0) return false;
    Show();
    return true;
}

void ItemPicks::Clear() {
    items.clear();
    Show();
}

int ItemPicks::Cost() const {
    int cost = 0;
    for (const auto& item : items) {
        // Only repairing and sharing cost something; for the other modes the sum stays 0.
        if (mode == InventoryActionMode::Repair_Item) cost += RepairPrice(*item);
        if (mode == InventoryActionMode::Share_Item) cost += ShareFee(*item);
    }
    return cost;
}

void ItemPicks::Show() {
    const bool isSharing = mode == InventoryActionMode::Share_Item;
    const bool isRepairing = mode == InventoryActionMode::Repair_Item;
    const int count = static_cast<int>(items.size());
    const auto key = isSharing ? StringKey::Item_selected_have_max : StringKey::Item_selected;
    bottomContentText->text = Format(LocalizeSystem::GetText(key), count, shareLimit);
    if (isSharing || isRepairing) {
        bottomContentText->text += Join("\n", LocalizeSystem::GetText(StringKey::Cost_title_text), " ",
                                        PriceText::gold, CommonUtils::FormatNumber(Cost()));
    }
    confirmDeleteButton->SetActive(count > 0 && mode == InventoryActionMode::Delete_Item);
    confirmRepairButton->SetActive(count > 0 && isRepairing);
    // Takes the place of the repair button as long as nothing is picked. The other buttons need at
    // least one pick, so no more than one of the five is visible.
    quickRepairButton->SetActive(count == 0 && isRepairing);
    confirmShareButton->SetActive(count > 0 && isSharing);
    confirmReceiveButton->SetActive(count > 0 && mode == InventoryActionMode::Receive_Item);
}
