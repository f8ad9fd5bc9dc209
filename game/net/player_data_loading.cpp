#include "engine/data/text.h"
#include "game/data/character_records.h"
#include "game/data/inventory_records.h"
#include "game/data/ranking_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/reward_records.h"
#include "game/data/shop_records.h"
#include "game/net/network_manager.h"
#include "rules/bag.h"

namespace {

using Items = std::vector<Shared<ItemRecord>>;

/// Of the items of a tab. None when the server has them so already.
Shared<InventoryOrderRequest> NewOrder(Items& items) {
    CloseGaps(items);
    if (std::ranges::all_of(items, [](const auto& item) { return item->SEQ == item->LastSEQ; })) return {};

    const auto order =
        Share(InventoryOrderRequest{.IT = static_cast<std::int16_t>(items.front()->MainItemType)});
    std::ranges::stable_sort(items, {}, [](const auto& item) { return item->PIID; });
    for (const auto& item : items) order->S += Join(order->S.empty() ? "" : ",", std::to_string(item->SEQ));
    return order;
}

}  // namespace

void NetworkManager::LoadPlayerData(NetworkMessageHandler handler) {
    if (!PlayerData) return handler(0, ServerNotRespondCode, "Player data null");
    loadPlayerDataHandler = std::move(handler);
    loadPlayerDataPending = 0;
    inventoryOrders.clear();
    const NetworkMessageHandler onReply{this, &NetworkManager::OnLoadPlayerDataReply};
    // Replies that an earlier load still waits for would count for this one.
    std::erase_if(pendingRequests, [&](const auto& request) { return request.handler == onReply; });
    const auto load = [&](int key, int attempts = 3) {
        ++loadPlayerDataPending;
        SendDataToServer(key, nullptr, onReply, 5, attempts);
    };
    load(NetworkKey::Inventory, 1);
    load(NetworkKey::AvatarList);
    load(NetworkKey::DailyQuests);
    if (RemoteConfigManager::Config->EFR) {
        load(NetworkKey::RankingConfig);
        load(NetworkKey::PreviousRanks);
    }
    if (PlayerData->VarnokStarPoint < 0) load(NetworkKey::StarPoints);
    load(NetworkKey::Penance);
    load(NetworkKey::ShopList);
    if (!SharedItems) load(NetworkKey::SharedItems);
}

void NetworkManager::OnLoadPlayerDataReply(int key, int resultCode) {
    const NetworkMessageHandler self{this, &NetworkManager::OnLoadPlayerDataReply};
    if (resultCode != 0) return EndLoading(key, ConnectionFailedCode);
    --loadPlayerDataPending;
    if (key == NetworkKey::PreviousRanks && !PreviousRankRespondData->lstPreviousRank.empty()) {
        ++loadPlayerDataPending;
        SendDataToServer(NetworkKey::RankingResult, nullptr, self, 5, 1);
    }
    if (key == NetworkKey::Inventory) SyncInventoryOrder();
    EndLoadingWhenDone();
}

/// Tells the server where the items of each tab stand, one tab after the other.
void NetworkManager::SyncInventoryOrder() {
    inventoryOrders.clear();
    for (const auto& [tab, items] : PlayerData->InventoryItemDatas) {
        if (tab > InventoryTab::Items || !items || items->empty()) continue;
        if (const auto order = NewOrder(*items)) inventoryOrders.push_back(order);
    }
    SendInventoryOrder();
}

void NetworkManager::SendInventoryOrder() {
    if (inventoryOrders.empty()) return;
    SendDataToServer(NetworkKey::InventoryOrder, *inventoryOrders.front(),
                     {this, &NetworkManager::OnInventoryOrderReply}, 10, 1);
}

void NetworkManager::OnInventoryOrderReply(int, int resultCode) {
    if (resultCode != 0) {
        inventoryOrders.clear();
        return EndLoading(0, ConnectionFailedCode);
    }
    if (!inventoryOrders.empty()) inventoryOrders.pop_front();
    if (!inventoryOrders.empty()) return SendInventoryOrder();
    for (const auto& [tab, items] : PlayerData->InventoryItemDatas) {
        if (!items) continue;
        for (const auto& item : *items) {
            if (item->IsDeleted) continue;
            item->LastUN = item->UN;
            item->LastSEQ = item->SEQ;
        }
    }
    EndLoadingWhenDone();
}

void NetworkManager::EndLoadingWhenDone() {
    if (loadPlayerDataPending <= 0 && inventoryOrders.empty()) EndLoading(0, 0);
}

void NetworkManager::EndLoading(int key, int resultCode) {
    const auto handler = std::exchange(loadPlayerDataHandler, {});
    handler(key, resultCode, "");
}
