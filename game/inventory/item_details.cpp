/*
 * Fills in an item's missing values through one of two requests: an item with a PIID of 1 or more
 * is asked for by itself, others by their kind, SIID. Both answers end in Take, which merges the
 * details and reports whether there were any. The callbacks hold copies of item and done, as the
 * answer may come after the caller has returned.
 */
#include "game/inventory/item_details.h"

#include "game/data/inventory_records.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"

namespace {

void Take(const Shared<ItemRecord>& item, const Shared<ItemRecord>& details, const Callback<bool>& done) {
    if (details) item->UpdateSecondaryInformation(*details);
    done(bool(details));
}

}  // namespace

void LoadItemDetails(const Shared<ItemRecord>& item, Callback<bool> done) {
    const auto session = NetworkManager::Instance;
    if (item->PIID >= 1) {
        const auto take = [session, item, done](int, int result) {
            const auto& reply = session->ItemDetailRespondData;
            const auto details = result == 0 && reply ? reply->Ide : nullptr;
            const bool isOfAnother = details && details->PIID != item->PIID;  // a reply that comes late
            Take(item, isOfAnother ? nullptr : details, done);
        };
        return session->RequestItemDetail(item, {session, take});
    }
    const auto take = [item, done](bool, const Shared<ItemKindsReply>& answer) {
        // It may also hold what others have asked for.
        const auto all = answer ? answer->LI : std::vector<Shared<ItemRecord>>();
        // The first entry with this SIID is taken; without one, or without an answer, done
        // receives false.
        const auto found = std::ranges::find(all, item->SIID, [](const auto& each) { return each->SIID; });
        Take(item, found == all.end() ? nullptr : *found, done);
    };
    GameManager::Instance->RequestItemInfo(item->SIID, {GameManager::Instance, take});
}
