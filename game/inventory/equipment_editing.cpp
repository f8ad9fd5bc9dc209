// The inventory puts things on the character.
#include "game/characters/character_information_panel.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/equipment.h"
#include "game/inventory/inventory_panel.h"
#include "game/inventory/pending_changes.h"
#include "game/net/network_manager.h"
#include "game/ui/toast_manager.h"
#include "rules/equipment.h"

namespace {

constexpr float replySeconds = 5;

bool IsRingPlace(int place) { return place == firstRingPlace || place == lastRingPlace; }

// Hands exchange with hands and rings with rings. Numbers count from 1, and the lower end isn't
// checked.
bool CanExchange(int one, int other) {
    return (one <= lastHandPlace && other <= lastHandPlace) || (IsRingPlace(one) && IsRingPlace(other));
}

bool HasPlace(const Data3& item) {
    for (int place = 1; place <= lastRingPlace; ++place) {
        if (FitsPlace(item, place)) return true;
    }
    return false;
}

}  // namespace

// ---- Buttons

void InventoryPanel::Click_EquipItem() {
    if (currentTab == InventoryTab::Gems) {
        if (!selectedCell || !selectedCell->Item) return;
        const int level = RemoteConfigManager::Config->LOFSG;
        // Sockets open at a level from the configuration; below it the player is only told which
        // level he needs.
        if (character->CurrentCharacterLevel < level)
            return ToastManager::Say(StringKey::Toast_level_open_feature_socket_gem, level);
        OpenCharacterInformation(CharacterInfoTab::Gem);
    } else if (currentTab == InventoryTab::Avatar) {
        if (!selectedAvatarCell) return;
        if (HasExpired(*selectedAvatarCell->Item)) return ToastManager::Say(StringKey::Toast_item_expired);
        WearAvatar(selectedAvatarCell);
    } else if (currentTab != InventoryTab::Share && selectedCell && selectedCell->Item) {
        SetEquippedStripOpen(true);  // the player taps a place
    }
}

void InventoryPanel::Click_RemoveItemEquipped() {
    if (currentTab == InventoryTab::Share) return;
    if (currentTab == InventoryTab::Gems) return OpenCharacterInformation(CharacterInfoTab::Gem);
    if (currentTab == InventoryTab::Avatar) {
        // An avatar is never just taken off: the default one takes its place, and without a
        // default nothing happens.
        if (selectedAvatarCell && defaultAvatarCell) WearAvatar(defaultAvatarCell);
    } else if (selectedCell && selectedCell->Item) {
        // Held by its own pointer, since TakeOff fills the cells again before the item is read
        // below.
        const auto item = selectedCell->Item;
        TakeOff(item);
        selectedCell->Select();
        if (!IsWearable(*item)) return;
        // With the places open the player puts it on by tapping one, so the button is only needed
        // while they are closed.
        equipItemButton->SetActive(!equippedStripOpen);
        removeItemEquippedButton->SetActive(false);
        UpdateSlotSuggestions();
    } else if (selectedEquipSlot && selectedEquipSlot->Item) {
        // The slot is let go before the thing is taken off, so no emptied slot stays selected.
        TakeOff(std::exchange(selectedEquipSlot, nullptr)->Item);
        ShowCharacterCard(true);
    }
}

// Changes only the marks on this side; the server hears of it in SaveWornAvatar. An avatar must be
// selected, which both buttons make sure of.
void InventoryPanel::WearAvatar(const Ref<AvatarSlotItem>& cell) {
    const auto wear = [](const Ref<AvatarSlotItem>& avatar, bool isWorn) {
        avatar->Item->ISE = isWorn;
        avatar->RefreshEquippedMark();
    };
    // The old mark goes first, so that wearing the same avatar again still ends with it marked.
    if (wornAvatarCell) wear(wornAvatarCell, false);
    wornAvatarCell = cell;
    wear(cell, true);
    // The buttons follow the selected avatar, not the one just put on. After going back to the
    // default one, the selected avatar can be put on again.
    const auto& shown = *selectedAvatarCell->Item;
    equipItemButton->SetActive(!shown.ISE);
    removeItemEquippedButton->SetActive(shown.ISE && !shown.ISD && countByTab[InventoryTab::Avatar] > 1);
    RenewRightButtons();
}

// ---- Places

bool InventoryPanel::IsWearable(const Data3& item) const {
    // Goes by the open tab, not by the tab of the item. Level, time and durability are left to
    // CheckPlace.
    return item.CE && currentTab != InventoryTab::Share && !item.IsLockByClassType(*character);
}

void InventoryPanel::OnEquipSlotAction(SlotActionType action, const Ref<InventorySlotEquip>& slot) {
    if (Mode != InventoryActionMode::Normal) return;
    if (action == SlotActionType::Swap) OnEquipSlotSwap(slot);
    if (action == SlotActionType::Click) OnEquipSlotClick(slot);
}

void InventoryPanel::OnEquipSlotClick(const Ref<InventorySlotEquip>& slot) {
    if (slot->Item) {
        ClearSelection();
        // A filled slot is selected, or let go at the second tap, even if a thing of the bag was
        // chosen. Only the swap action puts that thing into a filled slot.
        if (slot != selectedEquipSlot) return SelectEquipSlot(slot);
        DeselectEquipSlot();
        ShowCharacterCard(true);
        ResetSelection(true);
    } else if (!selectedCell) {
        OpenTabFor(slot->Index + 1);
    } else if (CheckPlace(*selectedCell->Item, *slot)) {
        PutInto(selectedCell->Item, *slot);
    }
}

void InventoryPanel::SelectEquipSlot(const Ref<InventorySlotEquip>& slot) {
    // Clears the former choice, so it has to come before the new slot is noted. The slot must hold
    // a thing, as its type is read below.
    ResetSelection(true);
    selectedEquipSlot = slot;
    slot->Select();
    ShowItemCard(slot->Item);
    equipItemButton->SetActive(false);
    removeItemEquippedButton->SetActive(true);
    playerAvatar->PreviewItem(slot->Item, true, true, true);
    for (const auto& other : inventorySlotEquips) {
        if (CanExchange(slot->Index + 1, other->Index + 1)) other->ShowSwapButton();
    }
    detailItemButton->SetActive(slot->Item->MainItemType == MainItemType::Weapons ||
                                slot->Item->MainItemType == MainItemType::Rings);
    RenewRightButtons();
}

/// The one with the things that fit there.
void InventoryPanel::OpenTabFor(int place) {
    // An armor place leaves the open tab as it is.
    if (place == armorPlace) return;
    // A hand place leads to the weapons until he has all he can carry, and from then on to the
    // items.
    const auto tab = place == wingPlace      ? InventoryTab::Wings
                     : IsRingPlace(place)    ? InventoryTab::Rings
                     : worn->HasAllWeapons() ? InventoryTab::Items
                                             : InventoryTab::Weapons;
    if (tab != currentTab) tabGroup->SelectTab(static_cast<int>(tab), true);
}

void InventoryPanel::OnEquipSlotSwap(const Ref<InventorySlotEquip>& slot) {
    if (selectedCell) {
        // A chosen thing of the bag goes first; two places are exchanged only when there is none.
        if (CheckPlace(*selectedCell->Item, *slot)) PutInto(selectedCell->Item, *slot);
    } else if (selectedEquipSlot && selectedEquipSlot->Item) {
        ExchangePlaces(selectedEquipSlot->Index + 1, slot->Index + 1);
        DeselectEquipSlot();
        ShowCharacterCard(true);
        ResetSelection(true);
    }
}

void InventoryPanel::ExchangePlaces(int one, int other) {
    // A pair that doesn't match, such as a hand and a ring, changes nothing, though the caller
    // still drops the selection.
    if (!CanExchange(one, other)) return;
    worn->Exchange(one, other);
    FillEquipSlots();
}

/// Says what speaks against it. What already lies there makes room.
bool InventoryPanel::CheckPlace(Data3& item, const InventorySlotEquip& slot) const {
    const auto refuse = [](StringKey reason) {
        ToastManager::Say(reason);
        return false;
    };
    if (!IsWearable(item)) return refuse(StringKey::Toast_cannot_equip_item);
    // No place would take it, so it is refused without a message.
    if (!HasPlace(item)) return false;
    // From here on the first reason found is the only one told: time and durability come before
    // the place, the level and the number of weapons.
    if (HasExpired(item)) return refuse(StringKey::Toast_item_expired);
    if (IsWornOut(item)) return refuse(StringKey::Toast_item_zero_durability);
    if (!FitsPlace(item, slot.Index + 1)) return refuse(StringKey::Toast_item_equip_wrong_pack);
    if (character->CurrentCharacterLevel < item.LV) return refuse(StringKey::Toast_not_enough_level_use_item);
    // With all weapons carried, a new one is refused for an empty hand but accepted where a weapon
    // lies. One already worn only moves and doesn't raise the number.
    const bool makesRoom = item.ISE || (slot.Item && slot.Item->IsWeapon);
    if (item.IsWeapon && worn->HasAllWeapons() && !makesRoom)
        return refuse(StringKey::Toast_number_weapon_equip_limit);
    return true;
}

void InventoryPanel::PutInto(const Shared<Data3>& item, const InventorySlotEquip& slot) {
    // Remembered before anything is taken off, as the slot's content may change with it. Unlike in
    // Dressing::PutInto, what lay there is taken off even if the new thing was worn, not moved to
    // its old place.
    const auto replaced = slot.Item;
    if (item->ISE) worn->TakeOff(item);
    if (replaced) worn->TakeOff(replaced);
    worn->Put(item, slot.Index + 1);
    FillCells();
    ClearSelection();
    ShowCharacterCard(true);
}

void InventoryPanel::TakeOff(const Shared<Data3>& item) {
    worn->TakeOff(item);
    FillCells();
}

void InventoryPanel::UpdateSlotSuggestions() {
    const auto item = selectedCell ? selectedCell->Item : nullptr;
    // While the places are closed there are no hints, and the button shows for a wearable thing
    // that isn't worn. While they are open, only gems keep the button.
    if (!equippedStripOpen) {
        if (item) equipItemButton->SetActive(IsWearable(*item) && !item->ISE);
        for (const auto& slot : inventorySlotEquips) slot->ShowSwapHint(false);
    } else if (!item) {
        equipItemButton->SetActive(false);
    } else if (IsWearable(*item)) {
        SuggestSlotsFor(*item);
        equipItemButton->SetActive(currentTab == InventoryTab::Gems && !item->ISE);
    }
}

void InventoryPanel::SuggestSlotsFor(const Data3& item) {
    // An unworn weapon beyond the limit can only replace another, so only slots that hold a weapon
    // are hinted at.
    const bool mustReplaceWeapon = item.IsWeapon && worn->HasAllWeapons() && !item.ISE;
    for (const auto& slot : inventorySlotEquips) {
        const bool isThere =
            slot->Item && slot->Item->PIID == item.PIID && item.MainItemType != MainItemType::Items;
        const bool makesRoom = !mustReplaceWeapon || (slot->Item && slot->Item->IsWeapon);
        // Hints are only switched on here; those of an earlier item have to be cleared before.
        if (FitsPlace(item, slot->Index + 1) && !isThere && makesRoom) slot->ShowSwapHint(true);
    }
}

// ---- Telling the server

/// Does so once the server knows of all changes.
void InventoryPanel::LeaveFor(Callback<> action) {
    // Must be set before CommitChanges, whose call of GoOn is given no action of its own.
    changes->SetNext(std::move(action));
    CommitChanges();
}

void InventoryPanel::CommitChanges() {
    if (changes->IsPlayerWaiting()) return;  // it is being told already
    SaveTabOrder(true);
    worn->Save();
    SaveWornAvatar();
    // Comes last, after each part had its chance to announce a request with Begin.
    changes->GoOn();
}

void InventoryPanel::SaveWornAvatar() {
    if (!wornAvatarCell || !wornAvatarCell->Item) return;
    // An expired avatar is exchanged for the default one first, so that its id isn't sent.
    if (HasExpired(*wornAvatarCell->Item) && defaultAvatarCell) {
        wornAvatarCell->Item->ISE = false;
        wornAvatarCell = defaultAvatarCell;
        wornAvatarCell->Item->ISE = true;
    }
    const auto id = wornAvatarCell->Item->PIID;
    // The server's last known avatar is the same, so there is nothing to tell.
    if (id == character->AV->AID) return;
    // Announced before it is sent, so that the answer finds a change that is waited for.
    changes->Begin(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::WearAvatar, Request24{.AID = id},
                                               {this, &InventoryPanel::OnWornAvatarReply}, replySeconds, 1);
}

void InventoryPanel::OnWornAvatarReply(int key, int resultCode) {
    // Taken over only on success. After a failure the ids still differ, so the next CommitChanges
    // sends the avatar again.
    if (resultCode == 0) character->AV = wornAvatarCell->Item->AV;
    changes->OnAnswer(key, resultCode);
}
