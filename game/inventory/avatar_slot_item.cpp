/*
 * Draws one inventory cell for an owned look and reports clicks on it through a callback. Init
 * stores the callback and then goes through SetItem to Refresh, which redraws the whole cell from
 * the record. Later calls change single marks without a redraw, so Refresh must run again when the
 * record's level, durability or expiry changes.
 */
#include "game/inventory/avatar_slot_item.h"

#include "engine/time/delayed_call.h"
#include "game/data/game_data.h"
#include "game/inventory/equipment.h"
#include "game/inventory/inventory_panel.h"
#include "game/net/network_manager.h"

COMPONENT(AvatarSlotItem, background, loading, content, icon, itemNameText, newItemStatus, equippedState,
          lockByLevelStatus, repairStatus, expiredStatus, availableToSelect, selectedIcon, selectedVfx,
          Click_Select)

Ref<AvatarSlotItem> AvatarSlotItem::Init(const Shared<ItemRecord>& item, Action onAction) {
    this->onAction = std::move(onAction);
    SetItem(item);
    return this;
}

void AvatarSlotItem::SetItem(const Shared<ItemRecord>& item) {
    Item = item;
    Refresh();
}

void AvatarSlotItem::Refresh() {
    // Comes before the early return: a timer left from the previous item would mark a reused or
    // hidden cell as expired.
    CancelCalls({this, &AvatarSlotItem::ShowExpired});
    availableToSelect->SetActive(false);
    const auto avatar = GameData::AvatarDatas.find(Item ? Item->SIID : 0);
    const bool isThere = Item && (Item->UN != 0 || Item->TU != 0) && !Item->IsDeleted &&
                         avatar != GameData::AvatarDatas.end() && avatar->second;
    object->SetActive(isThere);
    if (!isThere) return;

    background->SetGrade(Item->G);
    loading->SetActive(true);
    content->SetActive(false);
    icon->Show(Item->SIID);
    Item->GetItemNameAndDescription();
    itemNameText->text = Item->ItemName;
    loading->SetActive(false);
    content->SetActive(true);

    selectedVfx->SetActive(false);
    selectedIcon->SetActive(false);
    equippedState->SetActive(Item->ISE);
    newItemStatus->SetActive(Item->ISN);
    expiredStatus->SetActive(false);
    const auto& player = NetworkManager::PlayerData;
    // The level lock outranks the other two warnings: at character level 10 an item with LV 12
    // shows the lock, and neither repair nor expiry is looked at. Without player data nothing
    // counts as too high.
    const bool isTooHigh = player && player->CurrentCharacterLevel < Item->LV;
    lockByLevelStatus->SetActive(isTooHigh);
    repairStatus->SetActive(!isTooHigh && Item->UT == UnitType::WearsOut && Item->DUR < 1);
    if (!isTooHigh && Item->UT == UnitType::Expires) ShowExpiry();
}

void AvatarSlotItem::ShowExpiry() {
    if (HasExpired(*Item)) return ShowExpired();
    // With 90 seconds left the mark appears 90 seconds from now, without another Refresh.
    CallAfter(static_cast<float>(Item->ExpiredDayRemain.TotalSeconds()),
              {this, &AvatarSlotItem::ShowExpired});
}

void AvatarSlotItem::Select() {
    if (!Item) return;
    const bool isPicked = InventoryPanel::Mode > InventoryActionMode::Normal;
    (isPicked ? selectedIcon : selectedVfx)->SetActive(true);
}

void AvatarSlotItem::Deselect() {
    selectedIcon->SetActive(false);
    selectedVfx->SetActive(false);
}

void AvatarSlotItem::UpdateAvailableToSelect() {
    const auto show = [this](bool available) { availableToSelect->SetActive(Item && available); };
    switch (InventoryPanel::Mode) {
        case InventoryActionMode::Delete_Item:
            return show(Item && !Item->ISE && !Item->ISD);
        case InventoryActionMode::Repair_Item:
            // Wider than the repair mark in Refresh: durability 40 can be picked for repair here,
            // while the mark waits until it is below 1.
            return show(Item && Item->UT == UnitType::WearsOut && Item->DUR < 100);
        case InventoryActionMode::Share_Item:
            return show(Item && Item->CS && !Item->ISD);
        default:
            return;
    }
}

void AvatarSlotItem::RefreshEquippedMark() {
    if (Item) equippedState->SetActive(Item->ISE);
}

void AvatarSlotItem::Click_Select() {
    if (loading->IsSwitchedOn() || (Item && Item->IsNotDifined)) return;
    newItemStatus->SetActive(false);
    // The picked state is read from the icon itself, which Select turns on in modes above Normal;
    // in Normal mode a repeated click is therefore sent as Click again.
    onAction(selectedIcon->IsSwitchedOn() ? SlotActionType::Remove : SlotActionType::Click, this);
}
