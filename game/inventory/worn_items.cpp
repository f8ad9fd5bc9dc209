/*
 * Keeps what the hero wears as a list of shared records, in which PK is the place and ISE marks an
 * item as worn. Load fills the list from the bag and must come first, since character is not set
 * before. Put, TakeOff and Exchange change list and records together and set hasChanged. Save
 * compares the result with character->WE and sends it only if it differs; OnReply then takes over
 * the server's list.
 */
#include "game/inventory/worn_items.h"

#include "game/data/inventory_records.h"
#include "game/inventory/equipment.h"
#include "game/inventory/pending_changes.h"
#include "game/net/network_manager.h"
#include "rules/equipment.h"

COMPONENT(WornItems, changes)

void WornItems::Load(const Shared<CharacterRecord>& hero, bool isSameHero) {
    character = hero;
    const auto before = std::exchange(items, {});
    weaponCount = 0;
    // An unsaved change survives only for the same hero; that of another one is dropped.
    hasChanged = hasChanged && isSameHero;
    for (const auto& [tab, owned] : character->InventoryItemDatas) {
        if (owned && tab != InventoryTab::Avatar && tab != InventoryTab::Gems) Add(*owned);
    }
    if (!hasChanged) return;
    // Goes through a copy, because TakeOff erases from the list itself.
    for (const auto& item : Items(items)) TakeOff(item);
    for (const auto& item : before) {
        // What he no longer owns is not found and stays off.
        if (const auto owned = FindOwned(*item)) Put(owned, item->PK);
    }
}

/// All stacks of a kind lie where the first one does.
void WornItems::Add(const Items& owned) {
    OrderedMap<int, int> placeOfKind;
    for (const auto& item : owned) {
        // Either UN or TU other than 0 is enough to keep an item.
        if (!item || item->IsDeleted || !item->ISE || (item->UN == 0 && item->TU == 0)) continue;
        items.push_back(item);
        // An item without a valid place stays in the list, but neither counts as a weapon nor gets
        // its pluses.
        if (item->PK < 1 || item->PK > lastRingPlace) continue;
        if (item->MainItemType == MainItemType::Items) {
            const auto place = placeOfKind.find(item->SIID);
            if (place == placeOfKind.end()) placeOfKind[item->SIID] = item->PK;
        } else if (item->MainItemType == MainItemType::Weapons) {
            ++weaponCount;
        } else {
            // The pluses come from the worn record with the same PIID; without one the item keeps
            // its own.
            const auto worn =
                std::ranges::find(character->WE, item->PIID, [](const auto& each) { return each->PIID; });
            if (worn == character->WE.end()) continue;
            item->ItemPluses = (*worn)->ItemPluses;
            item->EnhancePluses = (*worn)->EnhancePluses;
        }
    }
    // A second pass, because a stack may come before the one that sets the place: with places 0, 4
    // and 6 for one SIID, all three end at 4.
    for (const auto& item : items) {
        const auto place = placeOfKind.find(item->SIID);
        if (place != placeOfKind.end()) item->PK = place->second;
    }
}

/// Gems are put into their sockets on another screen.
WornItems::Items WornItems::All() const {
    auto all = items;
    std::ranges::copy_if(character->WE, std::back_inserter(all),
                         [](const auto& item) { return item->MainItemType == MainItemType::Gems; });
    return all;
}

bool WornItems::HasAllWeapons() const { return weaponCount >= mostWeapons; }

void WornItems::Put(const Shared<ItemRecord>& item, int place) {
    hasChanged = true;
    const auto put = [&](const Shared<ItemRecord>& thing) {
        thing->PK = place;
        // What was worn already only moves, so it is not listed twice.
        if (!std::exchange(thing->ISE, true)) items.push_back(thing);
    };
    if (item->MainItemType == MainItemType::Items) {
        for (const auto& stack : ItemsOf(*character, InventoryTab::Items)) {
            if (stack->SIID == item->SIID) put(stack);
        }
    } else {
        put(item);
        weaponCount += item->IsWeapon;
    }
}

void WornItems::TakeOff(const Shared<ItemRecord>& item) {
    hasChanged = true;
    const bool isStack = item->MainItemType == MainItemType::Items;
    const auto isIt = [&](const Shared<ItemRecord>& other) {
        return isStack ? other->SIID == item->SIID : other->PIID == item->PIID;
    };
    // The count falls only if something was really in the list.
    if (std::erase_if(items, isIt) > 0) weaponCount -= item->IsWeapon;
    // Stacks that were bought meanwhile lie with the others.
    for (const auto& owned : ItemsOf(*character, item->InventoryTab)) {
        if (!isIt(owned)) continue;
        owned->PK = 0;
        owned->ISE = false;
    }
}

void WornItems::Exchange(int one, int other) {
    hasChanged = true;
    for (const auto& item : items) {
        // One pass is enough, as each record is tested once: with 1 and 2, an item at 1 goes to 2
        // and is not sent back. If one place is empty, this is a plain move.
        if (item->PK == one) {
            item->PK = other;
        } else if (item->PK == other) {
            item->PK = one;
        }
    }
}

// ---- Telling the server

void WornItems::Save() {
    const auto equipment = TidyEquipment(items);
    // Runs after the tidying, so that what has no place by then leaves the list. This goes past
    // TakeOff, hence the weapons are counted anew.
    std::erase_if(items, [](const auto& item) { return item->PK < 1; });
    weaponCount =
        static_cast<int>(std::ranges::count(items, true, [](const auto& item) { return item->IsWeapon; }));
    // Gems are left out, as this list does not hold them. Whoever puts something on and takes it
    // off again ends with no difference, and nothing is sent.
    hasChanged = !IsSameEquipment(equipment, WithoutGems(character->WE));
    if (!hasChanged) return RefreshEnhancements();
    EquipmentRequest request;
    for (const auto& item : equipment) request.Items[item->PIID] = item->PK;
    // Closed by OnAnswer, which OnReply calls on success and on failure.
    changes->Begin(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::Equipment, request, {this, &WornItems::OnReply}, 5,
                                               1);
}

Shared<ItemRecord> WornItems::FindOwned(const ItemRecord& worn) {
    const auto& owned = ItemsOf(*character, worn.InventoryTab);
    // Null if the bag no longer holds this PIID.
    const auto found = std::ranges::find(owned, worn.PIID, [](const auto& item) { return item->PIID; });
    return found == owned.end() ? nullptr : *found;
}

void WornItems::RefreshEnhancements() {
    for (const auto& worn : character->WE) {
        if (worn->InventoryTab != InventoryTab::Weapons && worn->InventoryTab != InventoryTab::Rings)
            continue;
        if (const auto owned = FindOwned(*worn)) worn->UpdateEnhanceInformation(*owned);
    }
}

void WornItems::OnReply(int key, int resultCode) {
    // hasChanged stays true, so a later save tries again.
    if (resultCode != 0) return changes->OnAnswer(key, resultCode);
    hasChanged = false;
    character->WE = NetworkManager::Instance->EquipmentRespondData->WE;
    for (const auto& worn : character->WE) {
        worn->Initialize();
        if (worn->MainItemType == MainItemType::Items) {
            for (const auto& stack : ItemsOf(*character, InventoryTab::Items)) {
                if (stack->SIID != worn->SIID || stack->ISS || stack->IsDeleted) continue;
                // The reply names a kind once, but its place holds for the other stacks of that
                // SIID in the bag, too.
                stack->ISE = true;
                stack->PK = worn->PK;
            }
        } else if (const auto owned = FindOwned(*worn)) {
            worn->REXP = owned->REXP;
            worn->CalculateItemEnhanceLevel();
        }
    }
    NetworkManager::RebuildWeaponFireStats();
    character->UpdateWeaponSkinList();
    // Passed on last, when the worn list and the bag already agree.
    changes->OnAnswer(key, resultCode);
}
