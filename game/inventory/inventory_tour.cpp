/*
 * Leads a player through the inventory as a chain of highlighted taps, or through the repair of a
 * worn-out weapon. Begin picks one of the two chains or neither. A step carries out the pointed-at
 * action itself, often by the click handler that a tap would reach, then points at the next target
 * and hands over the method that follows. The field shown carries a thing from the step that
 * points at its cell to the step that chooses it. Flags in UserSettingManager keep a finished
 * chain from starting again.
 */
#include "game/inventory/inventory_tour.h"

#include "engine/time/delayed_call.h"
#include "game/core/user_setting_manager.h"
#include "game/data/weapon_kinds.h"
#include "game/inventory/dressing.h"
#include "game/inventory/equipment.h"
#include "game/inventory/inventory_grid.h"
#include "game/inventory/inventory_panel.h"
#include "game/inventory/item_actions.h"
#include "game/net/network_manager.h"
#include "game/offline/tutorial_controller.h"
#include "game/startup/game_manager.h"
#include "game/texts/tutorial.h"
#include "rules/equipment.h"

COMPONENT(InventoryTour, panel, grid, dressing, actions, tabGroup, ringsTab, itemsTab, backButtonInventory,
          openRepairModeButton, quickRepairButton, weaponPlace, inventoryItemCenterEquip, otherRingPlace,
          itemPlace, otherItemPlace)

namespace {

constexpr float cardSize = 252, buttonSize = 150;  // of highlights
// Compared with SEQ, so 1 to 3 are passed over and 4 is the first that can be offered.
constexpr int wornFromTheStart = 3;                // weapons, which lie first

std::vector<Shared<ItemRecord>> ThingsIn(const CharacterRecord& hero, InventoryTab tab) {
    // A tab that is missing or has a null list gives an empty vector, so the searches can loop
    // without a test of their own. The vector is a copy, but its entries point to the same
    // records.
    const auto found = hero.InventoryItemDatas.find(tab);
    return found == hero.InventoryItemDatas.end() || !found->second ? std::vector<Shared<ItemRecord>>()
                                                                    : *found->second;
}

bool IsInOrder(ItemRecord& item) { return !IsWornOut(item) && !HasExpired(item); }

/// Another weapon of the kind that the class is known for.
Shared<ItemRecord> FindWeapon(const CharacterRecord& hero) {
    Shared<ItemRecord> found;
    for (const auto& item : ThingsIn(hero, InventoryTab::Weapons)) {
        const auto& kind = KindOf(item->SubItemType);
        // The loop goes on after a match, so the last fitting weapon wins, where FindFirst takes
        // the first.
        if (item->SEQ > wornFromTheStart && !item->ISE && kind.isMain &&
            kind.user == static_cast<ClassType>(hero.CID) && IsInOrder(*item))
            found = item;
    }
    return found;
}

Shared<ItemRecord> FindFirst(const CharacterRecord& hero, InventoryTab tab, const auto& fits) {
    for (const auto& item : ThingsIn(hero, tab)) {
        if (fits(*item)) return item;
    }
    return nullptr;
}
Shared<ItemRecord> FindRing(const CharacterRecord& hero) {
    // A ring with SEQ 1 is passed over, while FindItem accepts that number.
    return FindFirst(hero, InventoryTab::Rings,
                     [](ItemRecord& ring) { return ring.SEQ >= 2 && !ring.ISE && IsInOrder(ring); });
}
/// Bolts and crates lie there too, but nobody carries them into a match.
Shared<ItemRecord> FindItem(const CharacterRecord& hero) {
    return FindFirst(hero, InventoryTab::Items,
                     [](ItemRecord& item) { return item.SEQ >= 1 && !item.ISE && IsUsedInMatches(item); });
}

/// What the player has put on by himself stays, while there is another place.
const Ref<InventorySlotEquip>& FreeOne(const Ref<InventorySlotEquip>& place,
                                       const Ref<InventorySlotEquip>& other) {
    // The second place is taken just when the first is filled and the second empty. With both
    // empty or both filled it is the first.
    return place->Item && !other->Item ? other : place;
}

}  // namespace

bool InventoryTour::IsDue(const CharacterRecord& hero) {
    // Levels 2 to 5 count, both included. Weapon and ring are looked for beforehand because the
    // tour would stop short without either; an item is not required, as PutOnRing can skip that
    // part.
    return !UserSettingManager::Current->IsTutorialInventoryDone && hero.CurrentCharacterLevel >= 2 &&
           hero.CurrentCharacterLevel <= 5 && FindWeapon(hero) && FindRing(hero);
}

void InventoryTour::Begin() {
    const auto& hero = *NetworkManager::PlayerData;
    const auto& done = *UserSettingManager::Current;
    if (IsDue(hero)) {
        GameManager::Instance->ShowLoading(true, 1, false);
        TutorialController::Instance->ShowSkipInventory();
        // The weapon is looked up again when the delay is over, from the player data of that
        // moment.
        CallAfter(0.1f, {this, [this] {
                             GameManager::ShowLoading(false);
                             PointAtThing(InventoryTab::Weapons, FindWeapon(*NetworkManager::PlayerData),
                                          StringKey::Click_selectWeapon, &InventoryTour::SelectWeapon);
                         }});
    } else if (!done.IsTutorialWeaponExpireDone && done.IsWeaponExpired &&
               std::ranges::any_of(hero.WE, [](const auto& worn) { return IsWornOut(*worn); })) {
        // Reached when the tour is not due, so the two guides do not overlap. The flag alone is
        // not enough: something in WE must still be worn out, or there would be nothing to repair.
        TutorialController::Instance->ShowSkipRepairWeapon();
        PointAt(openRepairModeButton, cardSize, StringKey::Click_repairweapon, 1, 1,
                &InventoryTour::StartRepairGuide);
    }
}

void InventoryTour::PointAt(const Ref<Object>& target, float size, TextKey text, int tooltipPosition,
                            int shape, Step next) {
    TutorialController::Instance->PointAt(target, {size, size}, text, tooltipPosition, {this, next}, shape);
}

/// Without it the tour ends here.
void InventoryTour::PointAtThing(InventoryTab tab, const Shared<ItemRecord>& thing, TextKey text, Step next) {
    // The tab is opened before the grid is asked for the cell, and the cell is scrolled to before
    // it is highlighted, so that the pointer lands on what the player sees.
    tabGroup->SelectTab(static_cast<int>(tab), false);
    shown = thing;
    const auto cell = thing ? grid->CellOf(*thing) : nullptr;
    // No done flag is set on this way out, so the tour may begin again at another opening.
    if (!cell) return TutorialController::Instance->HideSkipInventory();
    grid->ScrollTo(*cell);
    PointAt(cell->object, cardSize, text, 0, 0, next);
}

/// As a tap on its cell does; a thing that is chosen already stays so.
void InventoryTour::Choose(const Shared<ItemRecord>& thing) {
    const auto cell = grid->CellOf(*thing);
    if (cell && cell->Item != dressing->Chosen()) cell->Click_Select();
}

void InventoryTour::SelectWeapon() {
    // The choice must precede the swap, because Click_Swap reports the place but not which thing
    // should go there.
    Choose(shown);
    PointAt(weaponPlace->SwapButton(), 100, StringKey::Click_swapWeapon, 5, 1, &InventoryTour::SwapWeapon);
}

void InventoryTour::SwapWeapon() {
    weaponPlace->Click_Swap();
    PointAt(ringsTab, buttonSize, StringKey::Click_ring, 2, 1, &InventoryTour::OpenRings);
}

void InventoryTour::OpenRings() {
    PointAtThing(InventoryTab::Rings, FindRing(*NetworkManager::PlayerData), StringKey::Click_selectRing,
                 &InventoryTour::SelectRing);
}

const Ref<InventorySlotEquip>& InventoryTour::RingPlace() const {
    // Worked out in SelectRing and again in PutOnRing. Both get the same place as long as neither
    // ring place is filled or emptied in between.
    return FreeOne(inventoryItemCenterEquip, otherRingPlace);
}

void InventoryTour::SelectRing() {
    Choose(shown);
    PointAt(RingPlace()->object, cardSize, StringKey::Click_equipitem, 2, 0, &InventoryTour::PutOnRing);
}

void InventoryTour::PutOnRing() {
    RingPlace()->Click_Swap();
    // Asked once the ring has been placed; without a fitting item the three steps for items are
    // left out.
    const bool carriesAll = !FindItem(*NetworkManager::PlayerData);  // as new heroes do at first
    if (carriesAll) return ShowWayBack();
    PointAt(itemsTab, buttonSize, StringKey::Click_item, 2, 1, &InventoryTour::OpenItems);
}

void InventoryTour::OpenItems() {
    PointAtThing(InventoryTab::Items, FindItem(*NetworkManager::PlayerData), StringKey::Click_selectitem,
                 &InventoryTour::SelectItem);
}

const Ref<InventorySlotEquip>& InventoryTour::ItemPlace() const { return FreeOne(itemPlace, otherItemPlace); }

void InventoryTour::SelectItem() {
    Choose(shown);
    PointAt(ItemPlace()->object, cardSize, StringKey::Click_equipitem, 1, 0, &InventoryTour::PutInItem);
}

void InventoryTour::PutInItem() {
    ItemPlace()->Click_Swap();
    ShowWayBack();
}

void InventoryTour::ShowWayBack() {
    PointAt(backButtonInventory, buttonSize, StringKey::Click_exit, 4, 1, &InventoryTour::End);
}

void InventoryTour::End() {
    // Set before the popup closes, so IsDue already says no to whatever the closing sets off.
    UserSettingManager::Current->IsTutorialInventoryDone = true;
    TutorialController::Instance->HideSkipInventory();
    panel->Click_DefaultClosePopup();
}

// ---- A broken weapon

void InventoryTour::StartRepairGuide() {
    // Repair mode opens before the quick repair button is highlighted; the repair itself waits for
    // FinishRepairGuide.
    actions->Click_OpenRepairItemMode();
    PointAt(quickRepairButton, 508, StringKey::Click_repairweapon, 1, 4, &InventoryTour::FinishRepairGuide);
}

void InventoryTour::FinishRepairGuide() {
    // Both flags change before the repair is asked for, and either one keeps Begin from offering
    // this guide again.
    UserSettingManager::Current->IsWeaponExpired = false;
    UserSettingManager::Current->IsTutorialWeaponExpireDone = true;
    TutorialController::Instance->HideSkipRepairWeapon();
    actions->Click_QuickRepairItems();
}
