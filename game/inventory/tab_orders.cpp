#include "game/inventory/tab_orders.h"

#include "engine/data/text.h"
#include "game/net/network_manager.h"

COMPONENT(TabOrders)

void TabOrders::Send(std::vector<Shared<Data3>> items, NetworkMessageHandler onReply, float seconds) {
    Order order{.request = {.IT = static_cast<std::int16_t>(items.front()->MainItemType)},
                .onReply = std::move(onReply),
                .seconds = seconds};
    std::ranges::sort(items, {}, [](const auto& item) { return item->PIID; });
    for (const auto& item : items) {
        order.request.S += Join(order.request.S.empty() ? "" : ",", std::to_string(item->SEQ));
        order.items.push_back({item, item->SEQ, item->UN});
    }
    waiting.push_back(std::move(order));
    if (waiting.size() == 1) SendNext();
}

void TabOrders::SendNext() {
    if (waiting.empty()) return;
    const auto& [request, onReply, seconds, items] = waiting.front();
    NetworkManager::Instance->SendDataToServer(NetworkKey::InventoryOrder, Request18(request),
                                               {this, &TabOrders::OnReply}, seconds, 1);
}

void TabOrders::OnReply(int key, int resultCode) {
    if (waiting.empty()) return;
    const auto order = std::move(waiting.front());
    waiting.pop_front();
    for (const auto& [item, place, units] : order.items) {
        if (resultCode != 0) break;
        item->LastSEQ = place;
        item->LastUN = units;
    }
    if (resultCode == 0) SendNext();
    order.onReply(key, resultCode, "");
}
