// The inventory puts things on the character and tells the server of it.
#include "game/characters/character_information_panel.h"
#include "game/core/sound_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/equipment.h"
#include "game/inventory/inventory_panel.h"
#include "game/net/network_manager.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/ui/confirm_popup.h"
#include "rules/equipment.h"

namespace {

constexpr float replySeconds = 5;

bool IsRingPlace(int place) { return place == firstRingPlace || place == lastRingPlace; }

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
    SoundManager::PlaySfx(SoundId::click_button);
    if (currentTab == InventoryTab::Gems) {
        if (!selectedCell || !selectedCell->Item) return;
        const int level = RemoteConfigManager::Config->LOFSG;
        if (character->CurrentCharacterLevel < level)
            return Say(StringKey::Toast_level_open_feature_socket_gem, level);
        OpenCharacterInformation(CharacterInfoTab::Gem);
    } else if (currentTab == InventoryTab::Avatar) {
        if (!selectedAvatarCell) return;
        if (HasExpired(*selectedAvatarCell->Item)) return Say(StringKey::Toast_item_expired);
        WearAvatar(selectedAvatarCell);
    } else if (currentTab != InventoryTab::Share && selectedCell && selectedCell->Item) {
        SetEquippedStripOpen(true);  // the player taps a place
    }
}

void InventoryPanel::Click_RemoveItemEquipped() {
    SoundManager::PlaySfx(SoundId::click_button);
    if (currentTab == InventoryTab::Share) return;
    if (currentTab == InventoryTab::Gems) return OpenCharacterInformation(CharacterInfoTab::Gem);
    if (currentTab == InventoryTab::Avatar) {
        if (selectedAvatarCell && defaultAvatarCell) WearAvatar(defaultAvatarCell);
    } else if (selectedCell && selectedCell->Item) {
        const auto item = selectedCell->Item;
        Unequip(item, true);
        selectedCell->Select();
        if (!IsWearable(*item)) return;
        equipItemButton->SetActive(!equippedStripOpen);
        removeItemEquippedButton->SetActive(false);
        UpdateSlotSuggestions();
    } else if (selectedEquipSlot && selectedEquipSlot->Item) {
        Unequip(std::exchange(selectedEquipSlot, nullptr)->Item, true);
        ShowCharacterCard(true);
    }
}

void InventoryPanel::WearAvatar(const Ref<AvatarSlotItem>& cell) {
    const auto wear = [](const Ref<AvatarSlotItem>& avatar, bool isWorn) {
        avatar->Item->ISE = isWorn;
        avatar->RefreshEquippedMark();
    };
    if (wornAvatarCell) wear(wornAvatarCell, false);
    wornAvatarCell = cell;
    wear(cell, true);
    const auto& shown = *selectedAvatarCell->Item;
    equipItemButton->SetActive(!shown.ISE);
    removeItemEquippedButton->SetActive(shown.ISE && !shown.ISD && countByTab[InventoryTab::Avatar] > 1);
    RenewRightButtons();
}

// ---- Places

bool InventoryPanel::IsWearable(const Data3& item) const {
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
    if (place == armorPlace) return;
    const auto tab = place == wingPlace                  ? InventoryTab::Wings
                     : IsRingPlace(place)                ? InventoryTab::Rings
                     : equippedWeaponCount < mostWeapons ? InventoryTab::Weapons
                                                         : InventoryTab::Items;
    if (tab != currentTab) tabGroup->SelectTab(static_cast<int>(tab), true);
}

void InventoryPanel::OnEquipSlotSwap(const Ref<InventorySlotEquip>& slot) {
    if (selectedCell) {
        if (CheckPlace(*selectedCell->Item, *slot)) PutInto(selectedCell->Item, *slot);
    } else if (selectedEquipSlot && selectedEquipSlot->Item) {
        ExchangePlaces(selectedEquipSlot->Index + 1, slot->Index + 1);
        DeselectEquipSlot();
        ShowCharacterCard(true);
        ResetSelection(true);
    }
}

void InventoryPanel::ExchangePlaces(int one, int other) {
    if (!CanExchange(one, other)) return;
    for (const auto& item : WithoutGems(equippedItems)) {
        if (item->PK == one) {
            item->PK = other;
        } else if (item->PK == other) {
            item->PK = one;
        }
    }
    FillEquipSlots();
}

/// Says what speaks against it. What already lies there makes room.
bool InventoryPanel::CheckPlace(Data3& item, const InventorySlotEquip& slot) const {
    const auto refuse = [](StringKey reason) {
        Say(reason);
        return false;
    };
    if (!IsWearable(item)) return refuse(StringKey::Toast_cannot_equip_item);
    if (!HasPlace(item)) return false;
    if (HasExpired(item)) return refuse(StringKey::Toast_item_expired);
    if (IsWornOut(item)) return refuse(StringKey::Toast_item_zero_durability);
    if (!FitsPlace(item, slot.Index + 1)) return refuse(StringKey::Toast_item_equip_wrong_pack);
    if (character->CurrentCharacterLevel < item.LV) return refuse(StringKey::Toast_not_enough_level_use_item);
    const bool makesRoom = item.ISE || (slot.Item && slot.Item->IsWeapon);
    if (item.IsWeapon && equippedWeaponCount >= mostWeapons && !makesRoom)
        return refuse(StringKey::Toast_number_weapon_equip_limit);
    return true;
}

void InventoryPanel::PutInto(const Shared<Data3>& item, const InventorySlotEquip& slot) {
    const auto replaced = slot.Item;
    if (item->ISE) Unequip(item, false);
    if (replaced) Unequip(replaced, false);
    const auto put = [&](const Shared<Data3>& thing) {
        thing->PK = slot.Index + 1;
        if (!std::exchange(thing->ISE, true)) equippedItems.push_back(thing);
    };
    if (item->MainItemType == MainItemType::Items) {
        for (const auto& stack : ItemsOf(InventoryTab::Items)) {
            if (stack->SIID == item->SIID) put(stack);
        }
    } else {
        put(item);
        equippedWeaponCount += item->IsWeapon;
    }
    FillCells();
    ClearSelection();
    ShowCharacterCard(true);
}

void InventoryPanel::Unequip(const Shared<Data3>& item, bool refresh) {
    const bool isStack = item->MainItemType == MainItemType::Items;
    std::erase_if(equippedItems, [&](const Shared<Data3>& worn) {
        const bool isIt = isStack ? worn->SIID == item->SIID : worn->PIID == item->PIID;
        if (!isIt || worn->MainItemType != item->MainItemType || worn->MainItemType == MainItemType::Gems)
            return false;
        worn->PK = 0;
        worn->ISE = false;
        equippedWeaponCount -= worn->IsWeapon;
        return true;
    });
    if (refresh) FillCells();
}

void InventoryPanel::UpdateSlotSuggestions() {
    const auto item = selectedCell ? selectedCell->Item : nullptr;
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
    const bool mustReplaceWeapon = item.IsWeapon && equippedWeaponCount >= mostWeapons && !item.ISE;
    for (const auto& slot : inventorySlotEquips) {
        const bool isThere =
            slot->Item && slot->Item->PIID == item.PIID && item.MainItemType != MainItemType::Items;
        const bool makesRoom = !mustReplaceWeapon || (slot->Item && slot->Item->IsWeapon);
        if (FitsPlace(item, slot->Index + 1) && !isThere && makesRoom) slot->ShowSwapHint(true);
    }
}

// ---- Telling the server

/// Does so once the server knows of all changes.
void InventoryPanel::LeaveFor(Callback<> action) {
    pendingAction = std::move(action);
    CommitChanges();
}

void InventoryPanel::CommitChanges() {
    if (isLoadingHeld) return;  // it is being told already
    SaveTabOrder(true);
    CommitEquipment();
    SaveWornAvatar();
    ContinueOnceSaved();
}

void InventoryPanel::ContinueOnceSaved() {
    HoldLoading(pendingRequestCount > 0);
    if (pendingRequestCount < 1) std::exchange(pendingAction, {})();
}

void InventoryPanel::CommitEquipment() {
    const auto equipment = TidyEquipment(WithoutGems(equippedItems));
    std::erase_if(equippedItems, [](const auto& item) { return item->PK < 1; });
    equippedWeaponCount = static_cast<int>(
        std::ranges::count(equippedItems, true, [](const auto& item) { return item->IsWeapon; }));
    if (IsSameEquipment(equipment, WithoutGems(character->WE))) return RefreshEquippedEnhanceInfo();
    Request20 request;
    for (const auto& item : equipment) request.Items[item->PIID] = item->PK;
    BeginRequest(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::Equipment, request,
                                               {this, &InventoryPanel::OnEquipmentReply}, replySeconds, 1);
}

void InventoryPanel::RefreshEquippedEnhanceInfo() {
    for (const auto& worn : character->WE) {
        if (worn->InventoryTab != InventoryTab::Weapons && worn->InventoryTab != InventoryTab::Rings)
            continue;
        if (const auto owned = FindItem(worn->InventoryTab, worn->PIID))
            worn->UpdateEnhanceInformation(*owned);
    }
}

void InventoryPanel::OnEquipmentReply(int key, int resultCode) {
    if (resultCode != 0) return FailRequest(key, resultCode);
    character->WE = NetworkManager::Instance->EquipmentRespondData->WE;
    for (const auto& worn : character->WE) {
        worn->Initialize();
        if (worn->MainItemType == MainItemType::Items) {
            for (const auto& stack : ItemsOf(InventoryTab::Items)) {
                if (stack->SIID != worn->SIID || stack->ISS || stack->IsDeleted) continue;
                stack->ISE = true;
                stack->PK = worn->PK;
            }
        } else if (const auto owned = FindItem(worn->InventoryTab, worn->PIID)) {
            worn->REXP = owned->REXP;
            worn->CalculateItemEnhanceLevel();
        }
    }
    NetworkManager::RebuildWeaponFireStats();
    character->UpdateWeaponSkinList();
    EndRequest();
}

void InventoryPanel::SaveWornAvatar() {
    if (!wornAvatarCell || !wornAvatarCell->Item) return;
    if (HasExpired(*wornAvatarCell->Item) && defaultAvatarCell) {
        wornAvatarCell->Item->ISE = false;
        wornAvatarCell = defaultAvatarCell;
        wornAvatarCell->Item->ISE = true;
    }
    const auto id = wornAvatarCell->Item->PIID;
    if (id == character->AV->AID) return;
    BeginRequest(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::WearAvatar, Request24{.AID = id},
                                               {this, &InventoryPanel::OnWornAvatarReply}, replySeconds, 1);
}

void InventoryPanel::OnWornAvatarReply(int key, int resultCode) {
    if (resultCode != 0) return FailRequest(key, resultCode);
    character->AV = wornAvatarCell->Item->AV;
    EndRequest();
}

// A lost connection answers at once, so all is ready before anything is sent.
void InventoryPanel::BeginRequest(bool isWaitedFor) {
    ++pendingRequestCount;
    if (isWaitedFor) HoldLoading(true);
}

void InventoryPanel::EndRequest() {
    pendingRequestCount = std::max(pendingRequestCount - 1, 0);
    if (pendingRequestCount == 0) ContinueOnceSaved();
}

/// What the server has is unknown now: the game begins anew.
void InventoryPanel::FailRequest(int key, int resultCode) {
    HoldLoading(false);
    pendingRequestCount = 0;
    pendingAction = {};
    tabOrders.clear();
    NetworkManager::ShowErrorPopup(key, resultCode,
                                   ConfirmPopupData{.onConfirm = &ChangeSceneManager::BackToStart});
}

void InventoryPanel::HoldLoading(bool hold) {
    if (std::exchange(isLoadingHeld, hold) != hold) GameManager::ShowLoading(hold);
}
