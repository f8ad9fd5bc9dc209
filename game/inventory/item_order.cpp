// The inventory sorts things and remembers where they lie.
#include "game/inventory/inventory_panel.h"
#include "game/inventory/pending_changes.h"
#include "game/inventory/tab_orders.h"
#include "game/ui/toast_manager.h"
#include "rules/bag.h"

namespace {

constexpr float orderSeconds = 5, renumberSeconds = 10;

/// One of the four orders in which the player can have his things.
auto OrderKey(int sortMode, const Data3& item) {
    // Negated because the sort is ascending: the higher grade and the higher kind come first.
    const int kind = -static_cast<int>(item.SubItemType), grade = -item.G;
    // Mode 0 starts with the highest grade, 1 with the lowest, 2 goes by kind alone, and 3 puts
    // the highest enhance level first. The zeros fill the shorter keys up, because every branch
    // must return the same tuple type.
    switch (sortMode) {
        case 0:
            return std::tuple(grade, kind, -item.SIID, 0);
        case 1:
            return std::tuple(-grade, kind, -item.SIID, 0);
        case 2:
            return std::tuple(kind, -item.SIID, 0, 0);
        default:
            return std::tuple(-item.CurrentEnhanceLevel, grade, kind, -item.SIID);
    }
}

constexpr auto hasMoved = [](const auto& item) { return item->SEQ != item->LastSEQ; };

}  // namespace

void InventoryPanel::Click_SortItems() {
    if (Mode != InventoryActionMode::Normal)
        return ToastManager::Say(
            StringKey::Toast_cannot_change_tab_while_select_item);  // the picks lie in their cells
    constexpr StringKey names[] = {StringKey::Toast_sort_item_type_1, StringKey::Toast_sort_item_type_2,
                                   StringKey::Toast_sort_item_type_3, StringKey::Toast_sort_item_type_4};
    orderChanged = true;
    // Goes round: after 3 comes 0. The message is picked by the new mode, so the names must stand
    // in the order of the cases in OrderKey.
    sortMode = (sortMode + 1) % 4;
    ToastManager::Say(names[sortMode]);
    auto& items = ItemsOf(currentTab);
    // The item is kept, not the cell, because after the sort the cell may hold something else.
    const auto selected = selectedCell ? selectedCell->Item : nullptr;
    std::ranges::sort(items, {}, [this](const auto& item) { return OrderKey(sortMode, *item); });
    EmptyCellsAfterLast();
    int place = 0;
    // Places run from 1 without gaps. Nothing is sent here; SaveTabOrder later finds the items
    // whose SEQ differs from LastSEQ.
    for (const auto& item : items) item->SEQ = ++place;
    FillCells();
    if (selectedEquipSlot) selectedEquipSlot->Select();
    if (const auto cell = selected ? CellOf(*selected) : nullptr) SelectCell(cell);  // its card is still open
}

// ---- Telling the server

void InventoryPanel::SaveTabOrder(bool isWaitedFor) {
    const bool hasOrder = currentTab != InventoryTab::None && currentTab != InventoryTab::Avatar &&
                          currentTab != InventoryTab::Share;
    // The flag is cleared on every call, even for a tab without an order of its own, so one sort
    // is sent at most once.
    if (!std::exchange(orderChanged, false) || !hasOrder) return;
    auto& items = ItemsOf(currentTab);
    const auto isChanged = [](const auto& item) { return hasMoved(item) || item->UN != item->LastUN; };
    if (std::ranges::any_of(items, isChanged))
        SendOrder(items, {changes, &PendingChanges::OnAnswer}, orderSeconds, isWaitedFor);
}

void InventoryPanel::SendOrder(const Items& items, NetworkMessageHandler onReply, float seconds,
                               bool isWaitedFor) {
    // The change is noted before it is sent, so that it is already known when its answer comes.
    changes->Begin(isWaitedFor);
    orders->Send(items, std::move(onReply), seconds);
}

void InventoryPanel::OnRenumberReply(int key, int resultCode) {
    changes->OnAnswer(key, resultCode);
    // Several tabs can be under way at once. This answer is booked first, and the redraw waits
    // until no other is outstanding.
    if (resultCode == 0 && !changes->AreThere()) RedrawTab();
}

// ---- After things came or went

/// Closes the gaps. False when no tab has changed.
bool InventoryPanel::RenumberChangedTabs() {
    bool isCurrentChanged = false;
    for (const auto& [tab, items] : OrderedMap(character->InventoryItemDatas)) {
        if (tab == InventoryTab::None || tab == InventoryTab::Avatar || !items) continue;
        const int count = countByTab[tab] = static_cast<int>(items->size());
        // Stores the new count and compares it with the old one in a single step. A tab that went
        // from 12 things to 11 goes on, one that still has 12 is skipped.
        if (std::exchange(knownCountByTab[tab], count) == count) continue;
        CloseGaps(*items);
        // A tab that is sent is redrawn by OnRenumberReply. The shared tab is never sent, so when
        // it is open it is redrawn below, like an open tab in which nothing moved.
        if (tab != InventoryTab::Share && std::ranges::any_of(*items, hasMoved)) {
            SendOrder(*items, {this, &InventoryPanel::OnRenumberReply}, renumberSeconds, true);
        } else if (tab == currentTab) {
            isCurrentChanged = true;
        }
    }
    if (isCurrentChanged) RedrawTab();
    // Also true while an answer is still awaited, although nothing has been redrawn yet.
    return isCurrentChanged || changes->AreThere();
}

void InventoryPanel::RedrawTab() {
    ResetSelection(false);
    FillCells();
    EmptyCellsAfterLast();
    ShowCharacterCard(true);
}
