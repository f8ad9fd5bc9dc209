// The game manager asks what kinds of items are like.

#include "engine/data/json.h"
#include "engine/log/log.h"
#include "engine/net/http.h"
#include "engine/time/delayed_call.h"
#include "game/core/firebase_manager.h"
#include "game/data/currency.h"
#include "game/data/inventory_records.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"

namespace {

/// None when there is no answer that can be read.
Shared<ItemKindsReply> Read(const HttpReply& reply) {
    // A failed request and an empty body are thrown, so that they are logged in the same catch as
    // JSON that cannot be read.
    try {
        if (!reply.Succeeded()) throw std::runtime_error(reply.error);
        if (reply.body.empty()) throw std::runtime_error("downloadHandler.text: ");
        return Share(FromJson<ItemKindsReply>(reply.body));
    } catch (const std::exception& error) {
        FirebaseManager::LogError("Get Info Items Error", error.what());
        return nullptr;
    }
}

}  // namespace

// One batch: the kinds asked for, each of them once, and all who wait for the answer.
struct GameManager::ItemInfoRequest {
    std::vector<int> ids;
    Event<bool, Shared<ItemKindsReply>> answered;
};

// Calls made while a batch waits out its delay join it, and their own delay is ignored. After {5,
// 7} with a delay of 1, a call for {7, 9} within that second leads to a single request for
// "5,7,9,". Each callback gets the whole answer and must pick out its own kinds.
void GameManager::RequestItemInfo(const std::vector<int>& itemIds, float delay, ItemInfoCallback callback) {
    const bool isFirst = !pendingItemInfo;
    if (isFirst) pendingItemInfo = Share<ItemInfoRequest>();
    for (const int id : itemIds) {
        if (std::ranges::find(pendingItemInfo->ids, id) == pendingItemInfo->ids.end())
            pendingItemInfo->ids.push_back(id);
    }
    // Must come before the sending: without a delay, SendItemInfoRequest takes the batch out of
    // pendingItemInfo at once.
    pendingItemInfo->answered.Add(std::move(callback));
    if (isFirst) SendItemInfoRequest(delay);
}

void GameManager::RequestItemInfo(int itemId, ItemInfoCallback callback) {
    RequestItemInfo(std::vector{itemId}, 0, std::move(callback));
}

Task<> GameManager::SendItemInfoRequest(float delay) {
    if (delay > 0) co_await Seconds(delay);
    // From here on new calls open a batch of their own, while this one waits for its reply.
    const auto request = std::exchange(pendingItemInfo, nullptr);
    std::string ids;
    for (const int id : request->ids) ids += std::to_string(id) + ",";
    const std::vector<HttpField> fields = {{"SI", ids}};
    const auto asking = Http::Post(NetworkManager::ConfigServerUrl + "/config/item_Info", fields);
    const auto reply = co_await asking;
    const auto information = Read(reply);
    // The callbacks are called after a failure too, with false and null.
    request->answered(bool(information), information);
}

void GameManager::OnCurrencyItemInfo(bool success, const Shared<ItemKindsReply>& answer) {
    constexpr float pause = 5;
    // After the pause RequestCurrencyItemInfo checks anew whether the answer is still needed.
    if (!success) return CallAfter(pause, {this, &GameManager::RequestCurrencyItemInfo});
    for (const auto& item : answer->LI) {
        item->Initialize();
        if (item->SIID == goldKind) GoldItemInfo = item->MakeCopy();
        if (item->SIID == gemKind) GemItemInfo = item->MakeCopy();
    }
}

/// Rewards of gold and gems cannot be shown without it, so it is asked for until it is there.
void GameManager::RequestCurrencyItemInfo() {
    if (GoldItemInfo || NetworkManager::ConfigServerUrl.empty()) return;
    RequestItemInfo(std::vector{goldKind, gemKind}, 0, {this, &GameManager::OnCurrencyItemInfo});
}
