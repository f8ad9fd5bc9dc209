#include "game/net/grant.h"

#include <limits>

#include "game/core/app_state.h"
#include "game/core/game_event_hub.h"
#include "game/net/network_manager.h"

namespace {

void AddAmount(std::vector<Shared<ItemRecord>>& shown, const Shared<ItemRecord>& currency,
               std::int64_t amount) {
    const auto row = currency ? currency->MakeCopy() : Share<ItemRecord>();
    row->UN = static_cast<int>(std::min<std::int64_t>(amount, std::numeric_limits<int>::max()));
    shown.push_back(row);
}

}  // namespace

void Grant::Items() {
    if (!shown.empty()) NetworkManager::PlayerData->AddNewItemsToInventory(shown, true);
}

void Grant::Avatars(const std::vector<Shared<AvatarRecord>>& avatars) {
    const auto& player = NetworkManager::PlayerData;
    for (const auto& avatar : avatars) {
        const auto& owned = player->InventoryItemDatas[InventoryTab::Avatar];
        const auto isSame = [&](const auto& item) { return item->PIID == avatar->AID; };
        if (owned && std::ranges::any_of(*owned, isSame)) continue;
        const Shared<ItemRecord> item = std::make_shared<ItemRecord>(avatar);
        shown.push_back(item);
        player->AddNewItemToInventory(item, false);
    }
}

void Grant::SkinTextures(const std::vector<Shared<SkinTextureRecord>>& textures) {
    for (const auto& texture : textures) {
        const auto gain = NetworkManager::PlayerData->AddNewSkinText(texture);
        const Shared<ItemRecord> item = std::make_shared<ItemRecord>(*texture);
        item->UN = gain;
        shown.push_back(item);
    }
}

void Grant::Goods(const std::vector<Shared<AvatarRecord>>& avatars,
                  const std::vector<Shared<SkinTextureRecord>>& textures) {
    Items();
    Avatars(avatars);
    SkinTextures(textures);
}

void Grant::Mailed() {
    auto& session = *NetworkManager::Instance;
    session.InventoryFullNotice = session.IsMailRefreshNeeded = true;
}

void Grant::Balances(std::int64_t gold, std::int64_t gems) {
    const auto& player = NetworkManager::PlayerData;
    if (gold == player->G && gems == AppState::GemBalance) return;
    if (gold != player->G) player->AddGold(gold - player->G);
    AppState::GemBalance = gems;
    GameEventHub::Trigger(GameEvent::Gold_Gem_Currency_Changed);
}

void Grant::ShowGains(std::int64_t gold, std::int64_t gems) {
    const auto moreGold = gold - NetworkManager::PlayerData->G;
    const auto moreGems = gems - AppState::GemBalance;
    if (moreGold > 0) ShowGold(moreGold);
    if (moreGems > 0) ShowGems(moreGems);
}

void Grant::Gains(std::int64_t gold, std::int64_t gems) {
    ShowGains(gold, gems);
    Balances(std::max(gold, NetworkManager::PlayerData->G), std::max(gems, AppState::GemBalance));
}

void Grant::ShowGold(std::int64_t amount) { AddAmount(shown, AppState::GoldItemInfo, amount); }
void Grant::ShowGems(std::int64_t amount) { AddAmount(shown, AppState::GemItemInfo, amount); }
