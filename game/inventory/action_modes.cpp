// The inventory deletes, repairs, shares and takes several things at once.
#include "game/common/common_utils.h"
#include "game/core/save_load_data.h"
#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/confirm_select_item_popup.h"
#include "game/inventory/inventory_panel.h"
#include "game/inventory/pending_changes.h"
#include "game/inventory/shortage.h"
#include "game/net/network_manager.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

// ---- Entering and leaving

void InventoryPanel::SetMode(InventoryActionMode mode) {
    // Setting the same mode again does nothing, so the picks made in it survive.
    if (std::exchange(Mode, mode) == mode) return;
    if (mode == InventoryActionMode::Normal) return ResetSelection(true);
    // The mode and the picks are set up before the cells below work out anew whether they can be
    // selected.
    picks->Begin(mode);
    itemInformationSubPopup->PlaceAt(itemPlaceAboveBar);

    if (currentTab == InventoryTab::Avatar) {
        itemInformationSubPopup->object->SetActive(false);
        selectedAvatarCell = nullptr;
        for (const auto& cell : avatarCells) {
            cell->Deselect();
            cell->UpdateAvailableToSelect();
        }
    }
    SetEquippedStripOpen(false);
    ShowCharacterCard(true);
    ClearSelection();
    selectedEquipSlot = nullptr;
    for (const auto& cell : itemCells) {
        cell->Deselect();
        cell->UpdateAvailableToSelect();
    }
    for (const auto& slot : inventorySlotEquips) slot->Refresh();
}

/// The worn things must be known to the server, since they cannot be given away.
void InventoryPanel::EnterOnceSaved(void (InventoryPanel::*enter)()) {
    // The next step is stored before GoOn, so it is in place even if the changes are settled
    // within that call.
    changes->SetNext({this, enter});
    changes->GoOn();
}

void InventoryPanel::Click_OpenDeleteItemMode() {
    // Deleting covers avatars too, so what is worn of them is saved as well; sharing saves only
    // the worn items.
    worn->Save();
    SaveWornAvatar();
    EnterOnceSaved(&InventoryPanel::EnterDeleteMode);
}

void InventoryPanel::Click_OpenRepairItemMode() { SetMode(InventoryActionMode::Repair_Item); }

void InventoryPanel::Click_OpenShareItemMode() {
    const auto& config = *RemoteConfigManager::Config;
    if (character->CurrentCharacterLevel < config.LOFSI)
        return ToastManager::Say(StringKey::Toast_level_open_feature_share_item, config.LOFSI);
    if (countByTab[InventoryTab::Share] >= character->NumberInventorySlotActive[InventoryTab::Share])
        return ToastManager::Say(StringKey::Toast_share_tab_is_full);
    // Must come before the check of the limit. With a limit of 3 and an NSPD of 3 left from
    // yesterday, he would be refused today.
    ForgetSharesOfOtherDays();
    if (UserSettingManager::Current->NSPD >= config.NSPD)
        return ToastManager::Say(StringKey::Toast_share_max_per_day, config.NSPD, 3);
    worn->Save();
    EnterOnceSaved(&InventoryPanel::EnterShareMode);
}

void InventoryPanel::Click_OpenReceiveItemMode() {
    const int level = RemoteConfigManager::Config->LOFRI;
    if (character->CurrentCharacterLevel < level)
        return ToastManager::Say(StringKey::Toast_level_open_feature_receive_item, level);
    SetMode(InventoryActionMode::Receive_Item);
}

void InventoryPanel::Click_BackToNormalMode() { LeaveMode(); }

void InventoryPanel::LeaveMode() {
    SetMode(InventoryActionMode::Normal);
    // SetMode returns early if the mode is already normal, as it can be after a quick repair; the
    // card is still shown then.
    ShowCharacterCard(true);
}

void InventoryPanel::ForgetSharesOfOtherDays() {
    auto& settings = *UserSettingManager::Current;
    DateTime last;
    // Without a readable date of the last share the count is left as it is.
    if (!CommonUtils::TryParseDate(settings.LTS, last)) return;
    // Compares dates, not hours: a share at 23:50 counts as another day twenty minutes later.
    if ((NetworkManager::GetServerTime().Date() - last.Date()).TotalDays() < 1) return;
    settings.LTS.clear();
    settings.NSPD = 0;
    SaveLoadData::Save();
}

// ---- Picking

void InventoryPanel::PickItem(const Ref<InventorySlotItem>& cell) {
    const auto item = cell->Item;
    if (!item) return;
    // A tap on something already picked takes it back. This is asked first, so the checks for
    // adding cannot stand in its way.
    if (picks->Drop(item)) {
        cell->Deselect();
        return ShowCharacterCard(true);
    }
    if (!cell->IsAvailableToSelect()) {
        ToastManager::Say(StringKey::Toast_cannot_select_item);
    } else if (picks->MayAdd(*item)) {
        picks->Add(item);
        cell->Select();
    }
    // The card is shown even if the item was not picked, so he can still read about it.
    ShowItemCard(item);
}

void InventoryPanel::PickAvatar(const Ref<AvatarSlotItem>& cell) {
    itemInformationSubPopup->object->SetActive(false);
    if (picks->Drop(cell->Item)) return cell->Deselect();
    // Unlike an item, an avatar that cannot be selected shows no card, and there is no MayAdd to
    // ask.
    if (!cell->IsAvailableToSelect()) return ToastManager::Say(StringKey::Toast_cannot_select_item);
    picks->Add(cell->Item);
    cell->Select();
    ShowItemCard(cell->Item);
}

// ---- Doing it

void InventoryPanel::Confirm(int price, void (InventoryPanel::*onClosed)(Any result)) {
    // Stops before the popup if the money is short: a price of 500 with a G of 320 offers packs
    // for the missing 180.
    if (character->G < price) return OfferMissing(ShopTab::Gold_Pack, price - character->G);
    UiManager::Instance->ShowPopup<ConfirmSelectItemPopup>(
        {.data = picks->All(), .closeCallback = {this, onClosed}});
}

void InventoryPanel::Click_DeleteItemsSelected() {
    // Noted before the popup opens, while the count still includes what is to be deleted.
    knownCountByTab[currentTab] = countByTab[currentTab];
    Confirm(0, &InventoryPanel::OnDeleteClosed);
}

void InventoryPanel::Click_RepairItemsSelected() { Confirm(picks->Cost(), &InventoryPanel::OnRepairClosed); }

void InventoryPanel::Click_ShareItemsSelected() {
    knownCountByTab[currentTab] = countByTab[currentTab];
    Confirm(picks->Cost(), &InventoryPanel::OnShareClosed);
}

void InventoryPanel::Click_ReceiveItemsSelected() { Confirm(0, &InventoryPanel::OnReceiveClosed); }

/// All that is worn.
void InventoryPanel::Click_QuickRepairItems() {
    // Picks made earlier must not enter the cost of this repair.
    picks->Clear();
    for (const auto& [tab, most] : {std::pair(InventoryTab::Weapons, 3), {InventoryTab::Rings, 2}}) {
        int count = 0;
        for (const auto& item : ItemsOf(tab)) {
            // The order of the tests matters: each worn thing uses up a place before its wear is
            // looked at. Four worn weapons that wear out, with DUR 100, 40, 99 and 10, give the
            // second and third; the first needs nothing and the fourth is past the limit of 3.
            if (item->ISE && ++count <= most && item->UT == UnitType::WearsOut && item->DUR <= 99)
                picks->Add(item);
        }
    }
    if (picks->All().empty()) return ToastManager::Say(StringKey::Toast_no_item_need_repair);
    Confirm(picks->Cost(), &InventoryPanel::OnQuickRepairClosed);
}

// ---- Afterwards

static bool IsDone(const Any& result) {
    // A popup closed with no result, or one of another type, counts as not done.
    const auto done = result.As<bool>();
    return done && *done;
}

void InventoryPanel::OnDeleteClosed(Any result) {
    if (!IsDone(result)) return;
    if (currentTab != InventoryTab::Avatar) return ReturnAfterMove();
    // The avatar tab does not go through ReturnAfterMove, so its count is taken from the list
    // here.
    countByTab[currentTab] = static_cast<int>(ItemsOf(currentTab).size());
    SetMode(InventoryActionMode::Normal);
    // Acts as if the worn avatar had been tapped, once the normal mode is back.
    OnAvatarCellAction(SlotActionType::Click, wornAvatarCell);
    OnCurrencyChanged();
    ShowTitle();
}

void InventoryPanel::OnShareClosed(Any result) {
    if (IsDone(result)) ReturnAfterMove();
}

void InventoryPanel::OnReceiveClosed(Any result) {
    if (!IsDone(result)) return;
    ReturnAfterMove();
    ShowIndicators();
}

void InventoryPanel::OnRepairClosed(Any result) {
    if (!IsDone(result)) return;
    // A repair takes nothing out of a tab, so no tab is renumbered.
    LeaveMode();
    OnCurrencyChanged();
}

void InventoryPanel::OnQuickRepairClosed(Any result) {
    // When he declines, OnRepairClosed returns at once, and the picks made by the button would
    // otherwise remain.
    if (!IsDone(result)) picks->Clear();
    OnRepairClosed(result);
}

void InventoryPanel::ReturnAfterMove() {
    // Only a false result leaves the mode here; the money and the title are refreshed in both
    // cases.
    if (!RenumberChangedTabs()) LeaveMode();
    OnCurrencyChanged();
    ShowTitle();
}
