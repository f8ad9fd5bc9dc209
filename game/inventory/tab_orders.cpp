/*
 * Keeps the place numbers of the things in each tab and reports changed ones to the server. Sort
 * and CloseGaps change SEQ on the spot, while LastSEQ keeps what the server has confirmed, and the
 * difference decides whether a request is needed. Requests wait in a queue whose front is the one
 * under way; its reply confirms the places and lets the next one go.
 */
#include "game/inventory/tab_orders.h"

#include "engine/data/text.h"
#include "game/inventory/equipment.h"
#include "game/inventory/inventory_panel.h"
#include "game/inventory/pending_changes.h"
#include "game/net/network_manager.h"
#include "game/texts/toast_manager.h"
#include "game/ui/toast_manager.h"
#include "rules/bag.h"

COMPONENT(TabOrders, panel, changes)

namespace {

constexpr float orderSeconds = 5, gapSeconds = 10;

/// One of the four ways in which the player can have his things.
auto OrderKey(int way, const ItemRecord& item) {
    // Negated, so that an ascending sort puts high values first: grades 5 and 3 become -5 and -3,
    // and 5 leads. Way 1 turns the grade back, so there the low ones lead. The zeros fill up the
    // tuples, since every case must return the same type.
    const int kind = -static_cast<int>(item.SubItemType), grade = -item.G;
    switch (way) {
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

bool HasMoved(const Shared<ItemRecord>& item) { return item->SEQ != item->LastSEQ; }

}  // namespace

void TabOrders::Load() {
    for (const auto& [tab, items] : panel->Character().InventoryItemDatas) {
        if (!items) continue;
        counts[tab] = items->size();
        // Counts and order are the starting point for CloseGaps, which compares against these
        // counts.
        std::ranges::sort(*items, {}, [](const auto& item) { return item->SEQ; });
    }
}

// ---- The player sorts

void TabOrders::Sort(InventoryTab tab) {
    constexpr TextKey names[] = {StringKey::Toast_sort_item_type_1, StringKey::Toast_sort_item_type_2,
                                 StringKey::Toast_sort_item_type_3, StringKey::Toast_sort_item_type_4};
    isSorted = true;
    // From -1 the first tap gives way 0; after way 3 comes way 0 again.
    way = (way + 1) % 4;
    ToastManager::SayDone(names[way]);
    auto& items = ItemsOf(panel->Character(), tab);
    std::ranges::sort(items, {}, [this](const auto& item) { return OrderKey(way, *item); });
    // Places count from 1 without gaps.
    int place = 0;
    for (const auto& item : items) item->SEQ = ++place;
}

void TabOrders::Save(InventoryTab tab, bool isWaitedFor) {
    const bool hasOrder =
        tab != InventoryTab::None && tab != InventoryTab::Avatar && tab != InventoryTab::Share;
    // The flag is taken back first, even for a tab whose order is not sent.
    if (!std::exchange(isSorted, false) || !hasOrder) return;
    const auto isNews = [](const auto& item) { return HasMoved(item) || item->UN != item->LastUN; };
    const auto& items = ItemsOf(panel->Character(), tab);
    // An empty tab has no news, which keeps Send from reading the front of an empty list.
    if (std::ranges::any_of(items, isNews))
        Send(items, {changes, &PendingChanges::OnAnswer}, orderSeconds, isWaitedFor);
}

// ---- Things have come or gone

void TabOrders::NoteCount(InventoryTab tab) { counts[tab] = ItemsOf(panel->Character(), tab).size(); }

void TabOrders::CloseGaps() {
    bool isTold = false;
    for (const auto& [tab, items] : OrderedMap(panel->Character().InventoryItemDatas)) {
        if (tab == InventoryTab::None || tab == InventoryTab::Avatar || !items) continue;
        // The new count is stored in the same step, so a second call without a change in between
        // skips the tab.
        if (std::exchange(counts[tab], items->size()) == items->size()) continue;
        ::CloseGaps(*items);
        // The shared tab is numbered here but not reported. Where each thing is still in its
        // confirmed place, there is nothing to tell either.
        if (tab == InventoryTab::Share || std::ranges::none_of(*items, HasMoved)) continue;
        Send(*items, {this, &TabOrders::OnGapsClosed}, gapSeconds, true);
        isTold = true;
    }
    // With a request under way, OnGapsClosed does the drawing instead.
    if (!isTold) panel->Redraw();
}

void TabOrders::OnGapsClosed(int key, int resultCode) {
    changes->OnAnswer(key, resultCode);
    const bool endsAction = InventoryPanel::Mode != InventoryActionMode::Normal;
    // The answer has to be noted first, so that AreThere speaks of what is still open. With
    // several tabs reported, drawing waits for the last answer.
    if (resultCode == 0 && !changes->AreThere() && endsAction) panel->Redraw();
}

// ---- Telling the server

void TabOrders::Send(Items items, NetworkMessageHandler onReply, float seconds, bool isWaitedFor) {
    // Each Begin is matched by an OnAnswer, which both kinds of reply handler reach.
    changes->Begin(isWaitedFor);
    Order order{.request = {.IT = static_cast<std::int16_t>(items.front()->MainItemType)},
                .onReply = std::move(onReply),
                .seconds = seconds};
    // S holds places without ids, so they are listed by ascending PIID. If item 7 lies at place 2
    // and item 9 at place 1, S is "2,1". The list is a copy; the tab itself keeps its order.
    std::ranges::sort(items, {}, [](const auto& item) { return item->PIID; });
    for (const auto& item : items) {
        order.request.S += Join(order.request.S.empty() ? "" : ",", std::to_string(item->SEQ));
        // Place and units are noted as sent, for the item may be moved again before the reply
        // comes.
        order.items.push_back({item, item->SEQ, item->UN});
    }
    waiting.push_back(std::move(order));
    // A size of 1 means that nothing else was under way. Otherwise OnReply sends this one in its
    // turn.
    if (waiting.size() == 1) SendNext();
}

void TabOrders::SendNext() {
    if (waiting.empty()) return;
    const auto& [request, onReply, seconds, items] = waiting.front();
    NetworkManager::Instance->SendDataToServer(NetworkKey::InventoryOrder, InventoryOrderRequest(request),
                                               {this, &TabOrders::OnReply}, seconds, 1);
}

void TabOrders::OnReply(int key, int resultCode) {
    // After Forget a late reply finds no order and is dropped.
    if (waiting.empty()) return;
    // Taken out of the queue before anything else, so that SendNext finds the following order in
    // front while this one's handler can still be called.
    const auto order = std::move(waiting.front());
    waiting.pop_front();
    for (const auto& [item, place, units] : order.items) {
        if (resultCode != 0) break;
        // Only now do these count as known to the server. Values from the time of sending are
        // used, so a later move still shows as a difference.
        item->LastSEQ = place;
        item->LastUN = units;
    }
    if (resultCode == 0) SendNext();
    order.onReply(key, resultCode, "");
}
