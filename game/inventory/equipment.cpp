/*
 * Finds a character's things by tab, tells whether they can still be used, and brings worn things
 * into a form that can be compared. TidyEquipment changes the shared records themselves, not just
 * its copy of the list.
 */
#include "game/inventory/equipment.h"

#include <set>

#include "game/data/remote_config_manager.h"
#include "rules/equipment.h"

namespace {

constexpr int mostWings = 1, mostRings = 2;

using Items = std::vector<Shared<ItemRecord>>;

/// Whether it can be worn; what cannot is taken off.
bool StaysOn(ItemRecord& item) {
    if (item.UT == UnitType::Counted && item.UN < 1) {
        // A PK of 0 means that it lies in no place.
        item.UN = item.PK = 0;
        return false;
    }
    if (IsWornOut(item)) item.DUR = 0;
    if (item.PK >= 1 && !IsWornOut(item) && !HasExpired(item)) return true;
    item.ISE = false;
    item.PK = 0;
    return false;
}

}  // namespace

Items& ItemsOf(CharacterRecord& hero, InventoryTab tab) {
    // A tab without a list gets an empty one, so the reference can be filled at once.
    auto& items = hero.InventoryItemDatas[tab];
    if (!items) items = Share<Items>();
    return *items;
}

bool HasExpired(ItemRecord& item) {
    if (item.UT != UnitType::Expires) return false;
    // The remaining time is renewed in the record on each call, which is why the item isn't const.
    item.UpdateExpiredDayRemain();
    return item.ExpiredDayRemain <= TimeSpan();
}

bool IsWornOut(const ItemRecord& item) { return item.UT == UnitType::WearsOut && item.DUR < 1; }

int ShareFee(const ItemRecord& item) {
    const auto& fees = RemoteConfigManager::Config->SIC;
    // A grade outside the table costs nothing.
    return item.G >= 0 && item.G < std::ssize(fees) ? fees[item.G] : 0;
}

Items WithoutGems(Items items) {
    std::erase_if(items, [](const auto& item) { return item->MainItemType == MainItemType::Gems; });
    return items;
}

Items TidyEquipment(Items worn) {
    std::erase_if(worn, [](const auto& item) { return !StaysOn(*item); });
    // Puts stacks of a kind side by side, lowest PIID first. The merging below compares only with
    // the last one kept and relies on this.
    std::ranges::sort(worn, {}, [](const auto& item) { return std::pair(item->SIID, item->PIID); });

    Items kept;
    std::set<std::int64_t> taken;
    OrderedMap<MainItemType, int> counts;
    const auto hasRoom = [&](MainItemType type) {
        const bool areHandsFull = counts[MainItemType::Weapons] + counts[MainItemType::Items] >= mostInHands;
        switch (type) {
            case MainItemType::Weapons:
                return counts[type] < mostWeapons && !areHandsFull;
            case MainItemType::Items:
                return !areHandsFull;
            case MainItemType::Wings:
                return counts[type] < mostWings;
            case MainItemType::Rings:
                return counts[type] < mostRings;
            default:
                return true;
        }
    };
    for (const auto& item : worn) {
        // A record listed twice counts once.
        if (!taken.insert(item->PIID).second) continue;
        const auto type = item->MainItemType;
        if (type == MainItemType::Items && !kept.empty() && kept.back()->SIID == item->SIID) {
            // Stacks of 3 and 4 leave the first with a TU of 7. The second takes up no hand.
            kept.back()->TU += item->UN;
        } else if (hasRoom(type)) {
            ++counts[type];
            if (type != MainItemType::Armors) item->TU = item->UN;
            kept.push_back(item);
        }
    }
    return kept;
}

bool IsSameEquipment(Items some, Items others) {
    const auto place = [](const auto& item) { return item->PK; };
    std::ranges::sort(some, {}, place);
    std::ranges::sort(others, {}, place);
    return std::ranges::equal(some, others, [](const auto& one, const auto& other) {
        const bool isCounted = one->MainItemType == MainItemType::Items;
        // For counted things the total matters too, so using some up makes a difference even if
        // nothing has moved.
        return one->PIID == other->PIID && one->PK == other->PK && (!isCounted || one->TU == other->TU);
    });
}
