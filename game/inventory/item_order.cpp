// The inventory sorts things and remembers where they lie.
#include "engine/data/text.h"
#include "game/core/sound_manager.h"
#include "game/inventory/inventory_panel.h"
#include "game/net/network_manager.h"

namespace {

constexpr float orderSeconds = 5, renumberSeconds = 10;

/// One of the four orders in which the player can have his things.
auto OrderKey(int sortMode, const Data3& item) {
    const int kind = -static_cast<int>(item.SubItemType), grade = -item.G;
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

template <class Items>
void NumberInOrder(Items& items) {
    int place = 0;
    for (const auto& item : items) item->SEQ = ++place;
}

constexpr auto hasMoved = [](const auto& item) { return item->SEQ != item->LastSEQ; };

}  // namespace

void InventoryPanel::Click_SortItems() {
    SoundManager::PlaySfx(SoundId::click_button);
    if (Mode != InventoryActionMode::Normal)
        return Say(StringKey::Toast_cannot_change_tab_while_select_item);  // the picks lie in their cells
    constexpr StringKey names[] = {StringKey::Toast_sort_item_type_1, StringKey::Toast_sort_item_type_2,
                                   StringKey::Toast_sort_item_type_3, StringKey::Toast_sort_item_type_4};
    orderChanged = true;
    sortMode = (sortMode + 1) % 4;
    Say(names[sortMode]);
    auto& items = ItemsOf(currentTab);
    const auto selected = selectedCell ? selectedCell->Item : nullptr;
    std::ranges::sort(items, {}, [this](const auto& item) { return OrderKey(sortMode, *item); });
    EmptyCellsAfterLast();
    NumberInOrder(items);
    FillCells();
    if (selectedEquipSlot) selectedEquipSlot->Select();
    if (const auto cell = selected ? CellOf(*selected) : nullptr) SelectCell(cell);  // its card is still open
}

// ---- Telling the server, one tab after the other

void InventoryPanel::SaveTabOrder(bool isWaitedFor) {
    const bool hasOrder = currentTab != InventoryTab::None && currentTab != InventoryTab::Avatar &&
                          currentTab != InventoryTab::Share;
    if (!std::exchange(orderChanged, false) || !hasOrder) return;
    auto& items = ItemsOf(currentTab);
    const auto isChanged = [](const auto& item) { return hasMoved(item) || item->UN != item->LastUN; };
    if (std::ranges::any_of(items, isChanged))
        QueueOrder(items, {this, &InventoryPanel::OnSaveOrderReply}, orderSeconds, isWaitedFor);
}

void InventoryPanel::QueueOrder(Items items, NetworkMessageHandler onReply, float seconds, bool isWaitedFor) {
    TabOrder order{.request = {.IT = static_cast<std::int16_t>(items.front()->MainItemType)},
                   .onReply = std::move(onReply),
                   .seconds = seconds};
    std::ranges::sort(items, {}, [](const auto& item) { return item->PIID; });
    for (const auto& item : items) {
        order.request.S += Join(order.request.S.empty() ? "" : ",", std::to_string(item->SEQ));
        order.items.push_back({item, item->SEQ, item->UN});
    }
    BeginRequest(isWaitedFor);
    tabOrders.push_back(std::move(order));
    if (tabOrders.size() == 1) SendNextOrder();
}

void InventoryPanel::SendNextOrder() {
    if (tabOrders.empty()) return;
    const auto next = tabOrders.front();  // a lost connection empties the list at once
    NetworkManager::Instance->SendDataToServer(NetworkKey::InventoryOrder, next.request, next.onReply,
                                               next.seconds, 1);
}

void InventoryPanel::OnSaveOrderReply(int key, int resultCode) {
    if (resultCode != 0) return FailRequest(key, resultCode);
    if (tabOrders.empty()) return;
    for (const auto& [item, place, units] : tabOrders.front().items) {
        item->LastSEQ = place;
        item->LastUN = units;
    }
    tabOrders.pop_front();
    SendNextOrder();
    EndRequest();
}

void InventoryPanel::OnRenumberReply(int key, int resultCode) {
    OnSaveOrderReply(key, resultCode);
    if (resultCode == 0 && pendingRequestCount == 0) RedrawTab();
}

// ---- After things came or went

/// Closes the gaps. False when no tab has changed.
bool InventoryPanel::RenumberChangedTabs() {
    bool isCurrentChanged = false;
    for (const auto& [tab, items] : OrderedMap(character->InventoryItemDatas)) {
        if (tab == InventoryTab::None || tab == InventoryTab::Avatar || !items) continue;
        const int count = countByTab[tab] = static_cast<int>(items->size());
        if (std::exchange(knownCountByTab[tab], count) == count) continue;
        std::ranges::sort(*items, {}, [](const auto& item) { return item->SEQ; });
        NumberInOrder(*items);
        if (tab != InventoryTab::Share && std::ranges::any_of(*items, hasMoved)) {
            QueueOrder(*items, {this, &InventoryPanel::OnRenumberReply}, renumberSeconds, true);
        } else if (tab == currentTab) {
            isCurrentChanged = true;
        }
    }
    if (isCurrentChanged) RedrawTab();
    return isCurrentChanged || pendingRequestCount > 0;
}

void InventoryPanel::RedrawTab() {
    ResetSelection(false);
    FillCells();
    EmptyCellsAfterLast();
    ShowCharacterCard(true);
}
