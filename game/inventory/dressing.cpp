/*
 * Lets the player pick one cell of the bag or one place of the hero, and turns further taps into
 * putting on, taking off or exchanging. The choice lives in chosenCell and chosenPlace, and Forget
 * empties both before a new one is set. Changes go to worn first; then Draw, or Finish around it,
 * fills the grid and the places again from the lists. A place's Index counts from 0, while worn
 * and the rules count places from 1, hence the many Index + 1.
 */
#include "game/inventory/dressing.h"

#include "game/inventory/equipment.h"
#include "game/inventory/hero_gear.h"
#include "game/inventory/inventory_grid.h"
#include "game/inventory/inventory_panel.h"
#include "game/texts/toast_manager.h"
#include "game/ui/toast_manager.h"
#include "rules/equipment.h"

COMPONENT(Dressing, panel, grid, card, gear, worn, playerAvatar)

namespace {

bool IsRingPlace(int place) { return place == firstRingPlace || place == lastRingPlace; }

// Both must be hand places or both ring places. Nothing checks the lower end, so callers pass
// numbers that count from 1.
bool CanExchange(int one, int other) {
    return (one <= lastHandPlace && other <= lastHandPlace) || (IsRingPlace(one) && IsRingPlace(other));
}

bool HasPlace(const ItemRecord& item) {
    for (int place = 1; place <= lastRingPlace; ++place) {
        if (FitsPlace(item, place)) return true;
    }
    return false;
}

}  // namespace

void Dressing::OnCreated() {
    gear->Begin({this, &Dressing::OnPlaceAction});
    gear->toggled.Add({this, &Dressing::OnGearToggled});
}

void Dressing::Begin() {
    const auto cell = grid->CellToBeginWith(ItemsOf(panel->Character(), panel->CurrentTab()));
    if (!cell || !cell->Item) return card->ShowHero();
    playerAvatar->ShowWeapons(worn->All(), true);
    Select(cell);
}

// The chosen thing is remembered by its record, not its cell, since the grid may show it in
// another cell afterwards. A chosen place must still hold something here, because SelectPlace
// reads its thing; whoever may have emptied it goes through Finish.
void Dressing::Draw() {
    const auto thing = chosenCell ? chosenCell->Item : nullptr;
    const auto place = chosenPlace;
    Forget();
    grid->Show(ItemsOf(panel->Character(), panel->CurrentTab()));
    gear->Show(worn->All());
    if (place) SelectPlace(place);
    if (const auto cell = thing ? grid->CellOf(*thing) : nullptr) Select(cell);
}

// ---- Things of the bag

Shared<ItemRecord> Dressing::Chosen() const {
    return chosenCell ? chosenCell->Item : chosenPlace ? chosenPlace->Item : nullptr;
}

void Dressing::Forget() {
    // The field is emptied before Deselect runs, so the choice is already gone by then.
    if (chosenCell) std::exchange(chosenCell, nullptr)->Deselect();
    if (chosenPlace) std::exchange(chosenPlace, nullptr)->Deselect();
    for (const auto& place : gear->Places()) place->ShowSwapHint(false);
}

void Dressing::Choose(const Ref<InventorySlotItem>& cell) {
    if (cell == chosenCell) {
        Forget();
        card->ShowHero();
    } else if (cell->Item) {
        Select(cell);
    }
}

// The cell must hold a thing. Don't pass chosenCell itself: Forget would empty the reference
// before it is read.
void Dressing::Select(const Ref<InventorySlotItem>& cell) {
    Forget();
    chosenCell = cell;
    cell->Select();
    grid->NoteChoice(*cell);
    const auto item = cell->Item;
    card->ShowItem(item, ChoicesFor(*item));
    // Works only after chosenCell is set, as it asks Chosen for the thing.
    ShowOnHero();
    if (IsWearable(*item)) SuggestPlaces(*item);
}

void Dressing::ShowOnHero() {
    const auto item = Chosen();
    if (!item) return;
    if (IsWearable(*item)) {
        playerAvatar->PreviewItem(item, true, true, true);
    } else {
        playerAvatar->ShowWeapons(worn->All(), true);  // he may still hold what was chosen before
    }
}

// Level, time and durability are not looked at here. Such a thing still gets its hints and is
// refused with a reason in CheckPlace.
bool Dressing::IsWearable(const ItemRecord& item) const {
    return item.CE && item.InventoryTab != InventoryTab::Share && !item.IsLockByClassType(panel->Character());
}

/// While all places are in view the player taps one of them; gems are put into sockets elsewhere.
ItemChoices Dressing::ChoicesFor(const ItemRecord& item) const {
    const auto tab = item.InventoryTab;
    const bool isGem = tab == InventoryTab::Gems, isWearable = IsWearable(item);
    // An unworn weapon that he can wear offers details and equip while the places are closed, but
    // only details once they are open.
    return {.details = isGem || tab == InventoryTab::Weapons || tab == InventoryTab::Rings,
            .equip = isWearable && !item.ISE && (isGem || !gear->IsOpen()),
            .takeOff = isWearable && item.ISE};
}

void Dressing::OnGearToggled() {
    // The choices for a chosen place don't depend on whether the places are open, so only a cell
    // needs new ones.
    if (!chosenCell) return;
    const auto& item = *chosenCell->Item;
    card->Offer(ChoicesFor(item));
    if (IsWearable(item)) SuggestPlaces(item);
}

void Dressing::SuggestPlaces(const ItemRecord& item) {
    // When he has all weapons, a new one can only replace another: an empty hand gets no hint, a
    // hand with a weapon does.
    const bool mustReplaceWeapon = item.IsWeapon && worn->HasAllWeapons() && !item.ISE;
    for (const auto& place : gear->Places()) {
        const auto& lying = place->Item;
        const bool isThere = lying && lying->PIID == item.PIID && item.MainItemType != MainItemType::Items;
        const bool makesRoom = !mustReplaceWeapon || (lying && lying->IsWeapon);
        place->ShowSwapHint(gear->IsOpen() && FitsPlace(item, place->Index + 1) && !isThere && makesRoom);
    }
}

void Dressing::TakeOffChosen() {
    const auto item = Chosen();
    if (!item) return;
    worn->TakeOff(item);
    // The place may be empty now, so its choice is dropped. A thing of the bag is chosen again by
    // Draw, and its card then offers to put it on.
    chosenPlace ? Finish() : Draw();
}

// ---- Places

void Dressing::OnPlaceAction(SlotActionType action, const Ref<InventorySlotEquip>& place) {
    if (InventoryPanel::Mode != InventoryActionMode::Normal) return;
    if (action == SlotActionType::Swap) SwapWith(*place);
    if (action == SlotActionType::Click) TapPlace(place);
}

// A filled place is selected even while a thing of the bag is chosen; that thing gets into a
// filled place only by the swap action, through SwapWith.
void Dressing::TapPlace(const Ref<InventorySlotEquip>& place) {
    if (place == chosenPlace) {
        Forget();
        card->ShowHero();
    } else if (place->Item) {
        SelectPlace(place);
    } else if (!chosenCell) {
        panel->OpenTab(TabFor(place->Index + 1));
    } else if (CheckPlace(*chosenCell->Item, *place)) {
        PutInto(chosenCell->Item, *place);
    }
}

// The place must not be empty, since its thing is read without a check.
void Dressing::SelectPlace(const Ref<InventorySlotEquip>& place) {
    Forget();
    chosenPlace = place;
    place->Select();
    const auto item = place->Item;
    const bool hasDetails =
        item->MainItemType == MainItemType::Weapons || item->MainItemType == MainItemType::Rings;
    card->ShowItem(item, {.details = hasDetails, .takeOff = true});
    playerAvatar->PreviewItem(item, true, true, true);
    for (const auto& other : gear->Places()) {
        if (CanExchange(place->Index + 1, other->Index + 1)) other->ShowSwapButton();
    }
}

void Dressing::SwapWith(const InventorySlotEquip& place) {
    if (chosenCell) {
        if (CheckPlace(*chosenCell->Item, place)) PutInto(chosenCell->Item, place);
    } else if (chosenPlace) {
        const int from = chosenPlace->Index + 1, to = place.Index + 1;
        if (CanExchange(from, to)) worn->Exchange(from, to);
        Finish();
    }
}

/// The one with the things that fit there.
InventoryTab Dressing::TabFor(int place) const {
    // Nothing leads to another tab from here: the open one is returned.
    if (place == armorPlace) return panel->CurrentTab();
    if (place == wingPlace) return InventoryTab::Wings;
    if (IsRingPlace(place)) return InventoryTab::Rings;
    return worn->HasAllWeapons() ? InventoryTab::Items : InventoryTab::Weapons;
}

/// Says what speaks against it. What already lies there makes room.
bool Dressing::CheckPlace(ItemRecord& item, const InventorySlotEquip& place) const {
    const auto refuse = [](TextKey reason) {
        ToastManager::Say(reason);
        return false;
    };
    if (!IsWearable(item)) return refuse(StringKey::Toast_cannot_equip_item);
    // Refused without a word, as no place at all would take it.
    if (!HasPlace(item)) return false;
    if (HasExpired(item)) return refuse(StringKey::Toast_item_expired);
    if (IsWornOut(item)) return refuse(StringKey::Toast_item_zero_durability);
    if (!FitsPlace(item, place.Index + 1)) return refuse(StringKey::Toast_item_equip_wrong_pack);
    if (panel->Character().CurrentCharacterLevel < item.LV)
        return refuse(StringKey::Toast_not_enough_level_use_item);
    // A weapon that is worn already doesn't add to the number, and one that lies there is
    // replaced.
    const bool makesRoom = item.ISE || (place.Item && place.Item->IsWeapon);
    if (item.IsWeapon && worn->HasAllWeapons() && !makesRoom)
        return refuse(StringKey::Toast_number_weapon_equip_limit);
    return true;
}

void Dressing::PutInto(const Shared<ItemRecord>& item, const InventorySlotEquip& place) {
    const int to = place.Index + 1;
    // A worn ring dropped on the other, filled ring place trades places with the ring there, so
    // neither goes back to the bag.
    if (item->ISE && place.Item) {  // both stay on
        worn->Exchange(item->PK, to);
    } else {
        // At most one thing has to leave: a worn one its old place, or else whatever lies at the
        // new one. If the thing is unworn and the place empty, nothing does.
        const auto leaves = item->ISE ? item : place.Item;
        if (leaves) worn->TakeOff(leaves);
        worn->Put(item, to);
    }
    Finish();
}

/// The hero shows himself with what he wears now.
void Dressing::Finish() {
    // Must precede Draw, which would otherwise choose the old thing or place again.
    Forget();
    Draw();
    card->ShowHero();
}
