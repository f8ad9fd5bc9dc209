/*
 * Shows one place for worn gear, reports taps on it, and marks where a thing being placed could
 * go. Init comes first, since it hands over the callback for the taps. Items then arrive through
 * SetItem, which stores the record, redraws by Refresh and pops for another kind. Refresh builds
 * the look from Item and the shared InventoryPanel::Mode, so it has to run again when either
 * changes. With activeSlot off the place stays hidden and Init, SetItem and Refresh return early.
 */
#include "game/inventory/inventory_slot_equip.h"

#include "engine/time/delayed_call.h"
#include "game/data/item_look.h"
#include "game/inventory/equipment.h"
#include "game/inventory/inventory_panel.h"
#include "game/weapons/item_icon.h"

COMPONENT(InventorySlotEquip, activeSlot, slotBackground, content, startScale, showHintNewItemTime,
          showHintNewItemEase, border, selected, itemInfo, icon, repairStatus, expiredStatus, removeButton,
          swapButton, suggest, Click_Select, Click_Swap)

void InventorySlotEquip::OnEnabled() {
    if (!activeSlot) object->SetActive(false);
    object->SetLocalScale({1, 1, 1});
    content->SetLocalScale({1, 1, 1});
}

void InventorySlotEquip::Init(int index, const Shared<ItemRecord>& item, Action onAction) {
    object->SetActive(activeSlot);
    if (!activeSlot) return;
    Index = index;
    removeButton->SetActive(false);
    swapButton->SetActive(false);
    this->onAction = std::move(onAction);
    SetItem(item);
}

void InventorySlotEquip::SetItem(const Shared<ItemRecord>& item) {
    if (!activeSlot) return;
    // Item changes before Refresh, which draws from it; the old record is kept just to tell
    // whether the kind differs.
    const auto before = std::exchange(Item, item);
    Refresh();
    // Kinds are compared by SIID, so a new record of the same kind is redrawn without the pop. A
    // first item in an empty place gets it; clearing the place does not.
    if (item && (!before || before->SIID != item->SIID)) PlayChangeHint();
}

void InventorySlotEquip::Refresh() {
    if (!activeSlot) return;
    // An expiry timer left from the former item would otherwise mark the new one.
    CancelCalls({this, &InventorySlotEquip::ShowExpired});
    object->SetLocalScale({1, 1, 1});
    ShowSwapHint(false);
    slotBackground->SetActive(!Item);
    content->SetActive(bool(Item));
    if (!Item) return;

    border->SetGrade(Item->G);
    selected->SetActive(false);
    itemInfo->SetActive(true);
    icon->object->SetActive(true);
    ShowIcon();
    // ShowIcon may run again through this callback; it tests Item because the place may be empty
    // by then.
    AwaitPaint(*Item, {this, &InventorySlotEquip::ShowIcon});
    repairStatus->SetActive(Item->UT == UnitType::WearsOut && Item->DUR < 1);
    expiredStatus->SetActive(false);
    removeButton->SetActive(false);
    if (Item->UT == UnitType::Expires) ShowExpiry();
    const float light = InventoryPanel::Mode == InventoryActionMode::Repair_Item ? 0.5f : 1;
    icon->color = {light, light, light, 1};
}

void InventorySlotEquip::ShowIcon() {
    if (Item) icon->sprite = ItemIcon(*Item);
}

void InventorySlotEquip::ShowExpiry() {
    if (HasExpired(*Item)) return ShowExpired();
    CallAfter(static_cast<float>(Item->ExpiredDayRemain.TotalSeconds()),
              {this, &InventorySlotEquip::ShowExpired});
}

// ---- Marks

void InventorySlotEquip::Select() {
    swapButton->SetActive(false);
    selected->SetActive(true);
    object->SetLocalScale({1, 1, 1});
}

void InventorySlotEquip::Deselect() {
    selected->SetActive(false);
    object->SetLocalScale({1, 1, 1});
}

void InventorySlotEquip::ShowSwapHint(bool show) {
    if (!activeSlot) return;
    // A filled place offers a swap and an empty one the suggestion, never both; false clears the
    // two.
    swapButton->SetActive(show && Item);
    suggest->SetActive(show && !Item);
}

void InventorySlotEquip::ShowSwapButton() {
    if (activeSlot && !IsSelected()) swapButton->SetActive(true);
}

void InventorySlotEquip::PlayChangeHint() {
    slotBackground->SetActive(true);
    content->SetActive(true);
    hintTween.Kill();
    content->SetLocalScale(startScale);
    hintTween = Tween::Scale(content, {1, 1, 1},
                             {.seconds = showHintNewItemTime,
                              .ease = showHintNewItemEase,
                              .onEnd = {this, &InventorySlotEquip::OnChangeHintDone}});
}

// Asks Item again, since the place may have been emptied while the tween ran.
void InventorySlotEquip::OnChangeHintDone() { slotBackground->SetActive(!Item); }

// ---- Taps

void InventorySlotEquip::Click_Select() { onAction(SlotActionType::Click, this); }

void InventorySlotEquip::Click_Swap() { onAction(SlotActionType::Swap, this); }
