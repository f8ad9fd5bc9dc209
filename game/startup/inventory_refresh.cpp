// The game manager takes what a match has used up out of the inventory.

#include "engine/data/text.h"
#include "game/core/firebase_manager.h"
#include "game/data/inventory_records.h"
#include "game/data/match_result_records.h"
#include "game/inventory/equipment.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"
#include "rules/bag.h"

namespace {

using Items = std::vector<Shared<ItemRecord>>;

// Gives the inventory's own record, not a copy, so that WearOutInMatch can change it; null when
// the tab has none with this PIID.
Shared<ItemRecord> FindInInventory(CharacterRecord& player, const ItemRecord& item) {
    for (const auto& each : ItemsOf(player, item.InventoryTab)) {
        if (each->PIID == item.PIID) return each;
    }
    return nullptr;
}

bool IsEquipment(const ItemRecord& item) {
    return item.MainItemType == MainItemType::Weapons || item.MainItemType == MainItemType::Wings ||
           item.MainItemType == MainItemType::Rings;
}

}  // namespace

void GameManager::RefreshInventory() {
    UsedItemUnits.clear();
    RepackedItems.clear();
    auto& stacks = ItemsOf(*NetworkManager::PlayerData, InventoryTab::Items);
    // Must come before RefreshEquipment, since SpendConsumable takes from the front of the stacks.
    std::ranges::sort(stacks, {}, &ItemRecord::PIID);
    RefreshEquipment(stacks);
    CloseGaps(stacks);
    for (const auto& stack : stacks) {  // as the server does it
        stack->LastSEQ = stack->SEQ;
        stack->LastUN = stack->UN;
    }
}

void GameManager::RefreshEquipment(Items& stacks) {
    auto& slots = NetworkManager::PlayerData->WE;
    for (auto slot = slots.begin(); slot != slots.end();) {
        if ((*slot)->MainItemType == MainItemType::Items) {
            const auto recorded = matchConsumableUnits.find((*slot)->SIID);
            // StartMatch has recorded the units of this kind: 5 at the start and a TU of 2 now
            // make 3 used. A kind without a record counts as unused.
            const int used = recorded == matchConsumableUnits.end() ? 0 : recorded->second - (*slot)->TU;
            if (used > 0) SpendConsumable(*slot, stacks, used);
            if (used > 0 && (*slot)->TU < 1) {
                // erase returns the slot after this one, so the ++slot below must be skipped.
                slot = slots.erase(slot);
                continue;
            }
        } else if (IsEquipment(**slot)) {
            WearOutInMatch(**slot);
        }
        ++slot;
    }
}

void GameManager::WearOutInMatch(ItemRecord& item) const {
    if (item.UT == UnitType::Expires) return item.UpdateExpiredDayRemain();
    if (item.UT != UnitType::WearsOut) return;
    const auto& result = NetworkManager::Instance->MatchResultRespondData;
    // Without a score in the match result, leaveDurabilityLoss is taken instead.
    const int loss = result && result->LocalPlayerScore ? result->LocalPlayerScore->DUR : leaveDurabilityLoss;
    const auto kept = FindInInventory(*NetworkManager::PlayerData, item);
    // A DUR of 3 with a loss of 5 ends at 0; the inventory's record then gets the same value.
    item.DUR = std::clamp(item.DUR - loss, 0, 100);
    if (kept) kept->DUR = item.DUR;
}

/// Takes the units from the stacks of this kind, the oldest first; the slot moves on to the one that remains.
void GameManager::SpendConsumable(Shared<ItemRecord>& slot, Items& stacks, int used) {
    const int packed = slot->TU, place = slot->PK, kind = slot->SIID;
    for (std::size_t i = 0; i < stacks.size();) {
        const auto stack = stacks[i];
        if (stack->SIID != kind) {
            ++i;
            continue;
        }
        // With 3 used and stacks of 2 and 10, the first gives 2 and is erased; the second gives 1,
        // keeps 9 and takes over place and packed.
        const int taken = std::min(stack->UN, used);
        stack->UN -= taken;
        used -= taken;
        // Emptied stacks are noted too, with 0 left.
        UsedItemUnits.push_back(Share(RemainingStackRecord{stack->PIID, stack->UN}));
        if (stack->UN > 0) {
            stack->PK = place;
            stack->TU = packed;
            RepackedItems.push_back(
                Share(TakenStackRecord{.Player_Item_Id = stack->PIID,
                                       .Item_Type = static_cast<std::int16_t>(stack->MainItemType),
                                       .Pack = place,
                                       .Unit = packed}));
            slot = stack->MakeCopy();  // the inventory changes its own
            break;
        }
        // The next stack moves up to i, so i stays as it is.
        stacks.erase(stacks.begin() + static_cast<std::ptrdiff_t>(i));
        // All is taken, and RefreshEquipment erases a slot that has no packed units. If it has
        // some, the loop goes on: the next stack of this kind gives 0 units but becomes the slot's
        // new one.
        if (used == 0 && packed < 1) break;
    }
}
