/*
 * Finds what an account has gained across a lost connection and shows it as a gift.
 * RevealAfterLoss keeps the old PlayerData, waits until another has replaced it and the scene has
 * settled, and gives both to Gains, which compares items and skin textures. It has to be called
 * while the session is disconnected and the old account is still in place, or it ends at once.
 */
#include "game/startup/lost_reply.h"

#include "engine/data/lookup.h"
#include "game/data/character_records.h"
#include "game/net/grant.h"
#include "game/rewards/receive_gift_panel.h"

namespace {

using Items = std::vector<Shared<ItemRecord>>;

int UnitsOf(const Items& items, int kind) {
    int units = 0;
    for (const auto& item : items) units += item->SIID == kind ? item->UN : 0;
    return units;
}

/// What can be counted is compared by its kind: stacks are joined when the player signs in.
int GainOf(const ItemRecord& item, const Items& before, const Items& now) {
    // Stacks of 3 and 4 before and a single one of 9 now make a gain of 2. What is not counted is
    // a gain only if its PIID was not there before.
    if (item.UT == UnitType::Counted) return UnitsOf(now, item.SIID) - UnitsOf(before, item.SIID);
    return std::ranges::count(before, item.PIID, &ItemRecord::PIID) > 0 ? 0 : item.UN;
}

Items Gains(const CharacterRecord& before, const CharacterRecord& now) {
    Items gains;
    const auto add = [&](const Shared<ItemRecord>& copy, int gain) {
        // Only a copy is changed: the account's own item keeps its UN.
        copy->UN = gain;
        gains.push_back(copy);
    };
    for (const auto& [tab, items] : now.InventoryItemDatas) {
        const auto known = Lookup(before.InventoryItemDatas, tab);
        if (!items || tab == InventoryTab::Share) continue;
        for (const auto& item : *items) {
            const int gain = GainOf(*item, known ? *known : Items(), *items);
            // The gain of a counted kind covers all its stacks, so the further ones must not add
            // it again.
            const bool isListed =
                item->UT == UnitType::Counted && std::ranges::count(gains, item->SIID, &ItemRecord::SIID) > 0;
            if (gain > 0 && !isListed) add(item->MakeCopy(), gain);
        }
    }
    for (const auto& texture : now.ST) {
        const auto known = std::ranges::find(before.ST, texture->SSTID, &SkinTextureRecord::SSTID);
        const int gain = texture->QU - (known == before.ST.end() ? 0 : (*known)->QU);
        if (gain > 0) add(std::make_shared<ItemRecord>(*texture), gain);
    }
    return gains;
}

}  // namespace

Task<> RevealAfterLoss() {
    const auto session = NetworkManager::Instance;
    const auto before = NetworkManager::PlayerData;
    if (!before || session->IsConnected()) co_return;  // he was led back before he could be told
    const auto gems = AppState::GemBalance;
    const auto isReadAnew = [&] {
        const bool isThere = SceneState::CurrentSceneType != SceneType::Loading && UiManager::isReady &&
                             !SceneState::IsChangingScene && !GamePopup::isConnectionPopupShowing;
        // Another account object, not changed contents, tells that it was read anew. Holding on to
        // before keeps the old one alive, so its address cannot be used again.
        return NetworkManager::PlayerData && NetworkManager::PlayerData != before && isThere;
    };
    co_await Until([&] { return !session || isReadAnew(); });
    const auto now = NetworkManager::PlayerData;
    const bool isInLobby = session && SceneState::CurrentSceneType == SceneType::Main_Menu;
    // If the session has ended, now may be null; isInLobby is false then, and the Ids are not
    // read.
    if (!isInLobby || before->Id != now->Id) co_return;
    auto gains = Gains(*before, *now);
    Grant grant(gains);
    if (now->G > before->G) grant.ShowGold(now->G - before->G);
    if (AppState::GemBalance > gems) grant.ShowGems(AppState::GemBalance - gems);
    if (!gains.empty())
        UiManager::Instance->ShowPopup<ReceiveGiftPanel>(
            {.data = ReceiveGiftData{.itemDatas = gains, .sourceName = "RevealAfterLoss"}});
}
