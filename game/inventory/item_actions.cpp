/*
 * Runs the inventory modes in which several things are handled at once. Begin enters a mode, taps
 * on cells go through Pick into the shared picks, and Confirm opens the popup that settles them.
 * Delete and share begin only by way of the pending changes, while repair and receive begin
 * directly. The popup's result comes back to one of the On... methods, and only a result of true
 * leads on to closing gaps or redrawing. The mode is held both in InventoryPanel::Mode and in
 * picks, and Begin and End change the two together.
 */
#include "game/inventory/item_actions.h"

#include "game/common/common_utils.h"
#include "game/core/save_load_data.h"
#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/confirm_select_item_popup.h"
#include "game/inventory/dressing.h"
#include "game/inventory/equipment.h"
#include "game/inventory/hero_gear.h"
#include "game/inventory/inventory_grid.h"
#include "game/inventory/inventory_panel.h"
#include "game/inventory/pending_changes.h"
#include "game/inventory/shortage.h"
#include "game/inventory/tab_orders.h"
#include "game/inventory/wardrobe.h"
#include "game/net/network_manager.h"
#include "game/texts/toast_manager.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

COMPONENT(ItemActions, panel, picks, grid, card, gear, dressing, wardrobe, worn, orders, changes,
          openDeleteModeButton, openRepairModeButton, openShareModeButton, openReceiveModeButton,
          Click_OpenDeleteItemMode, Click_OpenRepairItemMode, Click_OpenShareItemMode,
          Click_OpenReceiveItemMode, Click_BackToNormalMode, Click_DeleteItemsSelected,
          Click_RepairItemsSelected, Click_QuickRepairItems, Click_ShareItemsSelected,
          Click_ReceiveItemsSelected)

// ---- Beginning and ending

void ItemActions::ShowButtonsFor(InventoryTab tab) {
    // Share offers only receiving, Avatar only deleting, Items deleting and repairing, and the
    // other tabs all but receiving.
    const bool isShare = tab == InventoryTab::Share, isAvatar = tab == InventoryTab::Avatar;
    openDeleteModeButton->SetActive(!isShare);
    openRepairModeButton->SetActive(!isShare && !isAvatar);
    openShareModeButton->SetActive(!isShare && !isAvatar && tab != InventoryTab::Items);
    openReceiveModeButton->SetActive(isShare);
}

void ItemActions::Begin(InventoryActionMode mode) {
    // The exchange stores the new mode and yields the old one, so asking for the mode that already
    // runs ends here and leaves the picks alone.
    if (std::exchange(InventoryPanel::Mode, mode) == mode) return;
    picks->Begin(mode);
    dressing->Forget();
    wardrobe->Forget();
    gear->SetOpen(false);
    gear->Show(worn->All());
    grid->MarkAvailable();
    card->MakeRoomForBar(true);
    card->ShowHero();
}

bool ItemActions::GoOn() {
    if (picks->Mode() == InventoryActionMode::None) return false;
    // The picks keep their own copy of the mode, from which the panel's is restored here.
    InventoryPanel::Mode = picks->Mode();
    return true;
}

void ItemActions::KeepPicksOver(const std::function<void()>& show) {
    const auto mode = picks->Mode();
    // Mode and picks are read before End() and show() can change them; the list is a copy for that
    // reason.
    const auto before = picks->All();
    End();
    show();
    if (mode == InventoryActionMode::None) return;
    Begin(mode);
    // Items are compared by PIID, because after loading anew the same item is another object.
    const auto wasPicked = [&](const Shared<ItemRecord>& item) {
        return item && std::ranges::count(before, item->PIID, &ItemRecord::PIID) > 0;
    };
    // Looks are picked through the wardrobe, all other items through Pick below.
    for (const auto& look : grid->Looks()) {
        if (wasPicked(look->Item) && look->IsAvailableToSelect()) wardrobe->Pick(look);
    }
    for (const auto& item : ItemsOf(panel->Character(), panel->CurrentTab())) {
        // An item may have no cell. Availability is checked before Pick, which would otherwise
        // show a toast for an item the player did not tap.
        const auto cell = wasPicked(item) ? grid->CellOf(*item) : nullptr;
        if (cell && cell->IsAvailableToSelect()) Pick(cell);
    }
}

void ItemActions::End() {
    InventoryPanel::Mode = InventoryActionMode::Normal;
    picks->End();
    card->MakeRoomForBar(false);
}

/// What is worn must be known to the server, since it cannot be given away.
void ItemActions::BeginOnceSaved(InventoryActionMode mode) {
    // Begin is handed over as the next step instead of being called, and it is set before GoOn()
    // so that it is in place should that finish at once.
    changes->SetNext({this, [this, mode] { Begin(mode); }});
    changes->GoOn();
}

void ItemActions::Click_OpenDeleteItemMode() {
    // Both worn gear and looks are saved, as deleting is offered on the Avatar tab too.
    worn->SaveChanges();
    wardrobe->Save();
    BeginOnceSaved(InventoryActionMode::Delete_Item);
}

void ItemActions::Click_OpenShareItemMode() {
    const auto& config = *RemoteConfigManager::Config;
    auto& hero = panel->Character();
    if (hero.CurrentCharacterLevel < config.LOFSI)
        return ToastManager::Say(StringKey::Toast_level_open_feature_share_item, config.LOFSI);
    // A full tab is refused before the mode begins: with 10 active slots, 9 items pass and 10 do
    // not.
    if (std::ssize(ItemsOf(hero, InventoryTab::Share)) >= hero.NumberInventorySlotActive[InventoryTab::Share])
        return ToastManager::Say(StringKey::Toast_share_tab_is_full);
    // This must come before the daily limit is checked, or the count of an earlier day would still
    // refuse the player today.
    ForgetSharesOfOtherDays();
    if (UserSettingManager::Current->NSPD >= config.NSPD)
        return ToastManager::Say(StringKey::Toast_share_max_per_day, config.NSPD, 3);
    // Looks are not saved here; the share button is hidden on the Avatar tab.
    worn->SaveChanges();
    BeginOnceSaved(InventoryActionMode::Share_Item);
}

void ItemActions::Click_OpenReceiveItemMode() {
    const int level = RemoteConfigManager::Config->LOFRI;
    if (panel->Character().CurrentCharacterLevel < level)
        return ToastManager::Say(StringKey::Toast_level_open_feature_receive_item, level);
    Begin(InventoryActionMode::Receive_Item);
}

void ItemActions::Click_BackToNormalMode() { panel->Redraw(); }

void ItemActions::ForgetSharesOfOtherDays() {
    auto& settings = *UserSettingManager::Current;
    DateTime last;
    // A date that cannot be parsed leaves the count as it is.
    if (!CommonUtils::TryParseDate(settings.LTS, last)) return;
    // Only calendar days count: from 23:50 to 00:10 is one day and resets, from 00:10 to 23:50 is
    // none. A last date ahead of the server's also leaves the count alone.
    if ((NetworkManager::GetServerTime().Date() - last.Date()).TotalDays() < 1) return;
    settings.LTS.clear();
    settings.NSPD = 0;
    SaveLoadData::Save();
}

// ---- Picking

void ItemActions::Pick(const Ref<InventorySlotItem>& cell) {
    const auto item = cell->Item;
    if (!item) return;
    // A tap on a picked item takes it out again, so Pick works as a toggle.
    if (picks->Drop(item)) {
        cell->Deselect();
        return card->ShowHero();
    }
    if (!cell->IsAvailableToSelect()) {
        ToastManager::Say(StringKey::Toast_cannot_select_item);
    } else if (picks->MayAdd(*item)) {
        picks->Add(item);
        cell->Select();
    }
    // The card shows the item even if it could not be picked.
    card->ShowItem(item);
}

/// All that is worn.
void ItemActions::Click_QuickRepairItems() {
    picks->Clear();
    for (const auto& [tab, most] :
         {std::pair(InventoryTab::Weapons, 3), {InventoryTab::Rings, 2}, {InventoryTab::Wings, 1}}) {
        int count = 0;
        for (const auto& item : ItemsOf(panel->Character(), tab)) {
            // The count goes up for each worn item, whether it needs repair or not. With worn
            // weapons at DUR 100, 40, 99 and 10, the second and third are added; the fourth is
            // past the limit of 3.
            if (item->ISE && ++count <= most && item->UT == UnitType::WearsOut && item->DUR <= 99)
                picks->Add(item);
        }
    }
    if (picks->All().empty()) return ToastManager::Say(StringKey::Toast_no_item_need_repair);
    // The picks must outlive this call, since the popup shows them. They are dropped here only if
    // no popup opened.
    if (!Confirm(picks->Cost(), &ItemActions::OnQuicklyRepaired)) picks->Clear();
}

// ---- Doing it

void ItemActions::Click_RepairItemsSelected() { Confirm(picks->Cost(), &ItemActions::OnRepaired); }

void ItemActions::Click_ShareItemsSelected() { Confirm(picks->Cost(), &ItemActions::OnMoved); }

// The caller chooses what follows through onClosed. Deleting and receiving pass a price of 0.
bool ItemActions::Confirm(int price, void (ItemActions::*onClosed)(Any result)) {
    const auto gold = panel->Character().G;
    // Having exactly the price is enough. With 320 gold and a price of 500, the shop is offered
    // for the missing 180.
    if (gold < price) {
        OfferMissing(ShopTab::Gold_Pack, price - gold);
        return false;
    }
    // The count is noted before the popup can change the tab; OnMoved closes the gaps afterwards.
    orders->NoteCount(panel->CurrentTab());
    UiManager::Instance->ShowPopup<ConfirmSelectItemPopup>(
        {.data = picks->All(), .closeCallback = {this, onClosed}});
    return true;
}

static bool IsDone(const Any& result) {
    // A result that holds no bool counts as not done, just like false.
    const auto done = result.As<bool>();
    return done && *done;
}

void ItemActions::OnMoved(Any result) {
    // If nothing was done, mode and picks stay, so the player can go on choosing.
    if (!IsDone(result)) return;
    orders->CloseGaps();
    if (panel->CurrentTab() == InventoryTab::Avatar) wardrobe->Begin();
}

void ItemActions::OnRepaired(Any result) {
    if (IsDone(result)) panel->Redraw();
}

void ItemActions::OnQuicklyRepaired(Any result) {
    // These picks were gathered without taps, so they go when the player declines; those of a
    // normal repair stay.
    if (!IsDone(result)) picks->Clear();
    OnRepaired(result);
}
