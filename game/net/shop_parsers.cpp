/*
 * Turns the server's answers about the shop into what the game keeps and shows.
 * RegisterShopParsers ties each message to its handler. The list of offers is shared first and
 * then sorted into tabs in that shared object. A purchase goes through TakePurchase, which judges
 * from the reply and the balances held so far whether the goods have arrived or wait in the
 * mailbox. Either way the list of things to show is built first, and the new balances are handed
 * to the Grant last.
 */
#include "game/core/app_state.h"
#include "game/data/currency.h"
#include "game/data/game_data.h"
#include "game/data/reasons.h"
#include "game/data/remote_config_manager.h"
#include "game/data/shop_records.h"
#include "game/net/grant.h"
#include "game/net/message_parsing.h"

namespace {

/// Sorts packs of money by their size, since their pictures go by it.
void NumberPacks(std::vector<Shared<OfferRecord>>& packs, std::vector<int>& iconIndexByAmount) {
    // With one pack or none, the icon index and the table both stay as they were.
    if (packs.size() <= 1) return;
    std::ranges::stable_sort(packs, {}, [](const auto& pack) { return pack->UN; });
    iconIndexByAmount.clear();
    // The index is the table's size before the amount is added, so index and place in the table
    // agree: amounts 300, 100 and 200 become 100, 200, 300 with icons 0, 1, 2.
    for (const auto& pack : packs) {
        pack->GoldGemPackIconIndex = static_cast<int>(iconIndexByAmount.size());
        iconIndexByAmount.push_back(pack->UN);
    }
}

/// Sorts the entries by tab.
void TakeShop(ShopListReply& reply) {
    reply.ShopItems.clear();
    // Creates an empty list for each known tab. Below, an entry whose tab has no list is dropped.
    for (const auto& tab : ValuesOf<ShopTab>()) reply.ShopItems[static_cast<ShopTab>(tab.value)];
    for (const auto& entry : reply.Items) {
        if (!entry->Initialize()) continue;
        const auto tab = reply.ShopItems.find(entry->ShopTab);
        if (tab != reply.ShopItems.end()) tab->second.push_back(entry);
    }
    // False sorts before true, so entries with FR set come first, and within both groups the
    // server's order stays.
    std::ranges::stable_sort(reply.ShopItems[ShopTab::Daily_Offer], {},
                             [](const auto& entry) { return !entry->FR; });
    NumberPacks(reply.ShopItems[ShopTab::Gold_Pack], GameData::GoldIconIndexByAmount);
    if (RemoteConfigManager::Config->EFGT)
        return NumberPacks(reply.ShopItems[ShopTab::Gem_Top_Up], GameData::GemIconIndexByAmount);
    reply.ShopItems[ShopTab::Gem_Top_Up].clear();
    // Without packs to number, the table gets fixed amounts, so none are left from an earlier
    // list.
    GameData::GemIconIndexByAmount = {650, 2600, 6000, 9000, 19000, 40000, 80000};
}

/// Lists what was bought as the shop had offered it. The item of a line may be none.
void ShowLines(PurchaseReply& reply,
               const std::function<Shared<ItemRecord>(const PurchaseLineRecord& line)>& itemOf) {
    Grant grant(reply.I);
    for (const auto& line : reply.L) {
        if (line->Id == goldKind) {
            grant.ShowGold(line->Quantity);
        } else if (line->Id == gemKind) {
            grant.ShowGems(line->Quantity);
        } else if (const auto item = itemOf(*line)) {
            reply.I.push_back(item);
        }
    }
}

/// In the order of the lines.
void ShowGrantedLines(PurchaseReply& reply) {
    // The list is emptied so that ShowLines can fill it anew.
    auto granted = std::exchange(reply.I, {});
    ShowLines(reply, [&](const PurchaseLineRecord& line) {
        Shared<ItemRecord> item;
        const auto found = std::ranges::find(granted, line.Id, [](const auto& each) { return each->SIID; });
        if (found == granted.end()) return item;
        item = *found;
        // A matched item is used up, so two lines with the same id show two different items.
        granted.erase(found);
        return item;
    });
}

void TakeGoods(PurchaseReply& reply) {
    Grant grant(reply.I);
    if (reply.I.empty() && reply.L.empty() && reply.AV.empty() && reply.ST.empty()) {
        grant.ShowGains(reply.G, reply.D);
    } else {
        grant.Goods(reply.AV, reply.ST);
        if (!reply.L.empty()) ShowGrantedLines(reply);
    }
    grant.Balances(reply.G, reply.D);
}

/// The goods wait in the mailbox; the screen shows what they are.
void ShowWaitingGoods(PurchaseReply& reply) {
    reply.F = 1;
    // Money lines never reach the function below, so only items are numbered: item, gold, item
    // gives 1 and 2.
    std::int64_t place = 0;
    ShowLines(reply,
              [&](const PurchaseLineRecord& line) { return std::make_shared<ItemRecord>(line, ++place); });
    Grant(reply.I).Balances(reply.G, reply.D);
}

void TakeBox(BoxContentsReply& reply) {
    for (const auto& content : reply.I) reply.ItemsInBox.push_back(std::make_shared<ItemRecord>(*content));
}

}  // namespace

void NetworkManager::TakePurchase(PurchaseReply& reply) {
    const auto isMoney = [](const auto& line) { return line->Id == goldKind || line->Id == gemKind; };
    // A crate may hold less gold than it costs.
    const bool needsNoRoom = !reply.L.empty() && std::ranges::all_of(reply.L, isMoney);
    // Any goods in the reply, lines of money alone, or a total above the one held now mean that
    // the purchase has arrived. This must be asked before the balances are updated: with 500 gold
    // held, a reply of 800 is a gain, while 200 and no goods point to the mailbox. An empty list
    // of lines is ruled out first, because all_of is true for it.
    const bool isGranted = !reply.I.empty() || !reply.AV.empty() || !reply.ST.empty() || needsNoRoom ||
                           reply.G > PlayerData->G || reply.D > AppState::GemBalance;
    if (isGranted) return TakeGoods(reply);
    Grant::Mailed();
    ShowWaitingGoods(reply);
}

void NetworkManager::RegisterShopParsers() {
    Parse(NetworkKey::ShopList, [this](ShopListReply& reply) {
        ShopRespondData = Share(reply);
        TakeShop(*ShopRespondData);
    });
    Keep(
        NetworkKey::Purchase, &NetworkManager::PurchaseRespondData,
        [this](PurchaseReply& reply) {
            // With another code the reply is left as it came, and no goods are shown.
            if (reply.EC == 0 || reply.EC == Reason::GoodsInMail) TakePurchase(reply);
        },
        When::Always);
    Lend(NetworkKey::BoxContents, &NetworkManager::BoxContentRespondData, TakeBox);
}
