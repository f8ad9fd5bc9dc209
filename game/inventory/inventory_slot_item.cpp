/*
 * Draws the cell of an item and reports taps to its host. Init stores callback and mode, then goes
 * through SetItem to Refresh, which clears old marks and picks the empty, preview or item look. In
 * Normal mode ShowMarks runs before Watch, because Watch reads the lock marks to decide on expiry;
 * Watch then loads the model if needed, with timed retries. Disabling and Refresh drop the timed
 * calls, and Watch starts them anew. shownCount keeps the last drawn amount, by which SetItem
 * tells news from a plain redraw.
 */
#include "game/inventory/inventory_slot_item.h"

#include "engine/data/format.h"
#include "engine/time/delayed_call.h"
#include "game/common/common_utils.h"
#include "game/core/localize_system.h"
#include "game/data/currency.h"
#include "game/data/item_look.h"
#include "game/inventory/equipment.h"
#include "game/inventory/inventory_panel.h"
#include "game/net/network_manager.h"
#include "game/texts/change_character_panel.h"
#include "game/weapons/item_icon.h"
#include "rules/equipment.h"

COMPONENT(InventorySlotItem, slotBackground, content, startScale, showHintNewItemTime, showHintNewItemEase,
          border, borderColors, itemInfo, icon, avatarIcon, itemLevel, itemLevelText, numberUnitText,
          newItemStatus, equippedState, lockStatus, lockByLevelStatus, repairStatus, expiredStatus,
          availableToSelect, selectedIcon, selectedVfx, loadingIcon, Click_Select)

namespace {

constexpr Vec3 fullSize{1, 1, 1};

void SwitchOff(std::initializer_list<Ref<Object>> marks) {
    for (const auto& mark : marks) mark->SetActive(false);
}

// Gold, gems and counted things show UN as a plain number, while for things that expire the same
// field is formatted as seconds left; the rest show nothing.
std::string AmountOf(const ItemRecord& item) {
    if (item.SIID == goldKind || item.SIID == gemKind || item.UT == UnitType::Counted)
        return std::to_string(item.UN);
    return item.UT == UnitType::Expires ? CommonUtils::FormatSecondsLeft(item.UN, true) : "";
}

}  // namespace

void InventorySlotItem::OnEnabled() {
    object->SetLocalScale(fullSize);
    content->SetLocalScale(fullSize);
    // OnDisabled has dropped the timers, so they are started again here; content being on stands
    // for a cell that is not empty.
    if (Item && content->IsSwitchedOn()) Watch();
}

void InventorySlotItem::OnDisabled() { CancelCalls(this); }

Ref<InventorySlotItem> InventorySlotItem::Init(int index, const Shared<ItemRecord>& item, Action onAction,
                                               ItemInformationMode mode) {
    object->SetActive(true);
    this->onAction = std::move(onAction);
    Index = index;
    this->mode = mode;
    // Comes last, because SetItem and Refresh already read the mode.
    SetItem(item);
    return this;
}

void InventorySlotItem::SetItem(const Shared<ItemRecord>& item) {
    // Must be worked out before Refresh, which overwrites shownCount. A cell never drawn holds -1
    // and does not pop, so a first filling stays quiet; after an empty draw it holds 0, so an
    // arriving item pops. The same record going from 3 to 5 pops as well, while an unchanged 3
    // does not.
    const bool isNews = item && mode == ItemInformationMode::Normal && !item->IsDeleted && shownCount != -1 &&
                        item->UN >= 1 && (item != Item || item->UN != shownCount);
    Item = item;
    Refresh();
    if (isNews) PlayNewItemHint();
}

void InventorySlotItem::PlayNewItemHint() {
    slotBackground->SetActive(true);
    content->SetActive(true);
    // A running pop is ended first, so that two tweens do not pull at the same scale.
    hintTween.Kill();
    content->SetLocalScale(startScale);
    hintTween = Tween::Scale(content, fullSize,
                             {.seconds = showHintNewItemTime,
                              .ease = showHintNewItemEase,
                              .onEnd = {this, &InventorySlotItem::OnNewItemHintDone}});
}

void InventorySlotItem::OnNewItemHintDone() { slotBackground->SetActive(false); }

// ---- What it shows

const Shared<ItemIconData>& InventorySlotItem::Look() const { return ItemLook(Item->ResourceAssetId); }

void InventorySlotItem::Refresh() {
    CancelCalls(this);
    object->SetLocalScale(fullSize);
    SwitchOff({loadingIcon, availableToSelect, selectedVfx, selectedIcon});
    const bool isPreview = mode == ItemInformationMode::Preview_Item;
    // A preview shows its record whatever the amounts. Elsewhere UN 0 with TU 0 is empty, but UN 0
    // with TU 5 is still drawn, unless the record is deleted.
    const bool isEmpty = !Item || (!isPreview && ((Item->UN == 0 && Item->TU == 0) || Item->IsDeleted));
    slotBackground->SetActive(isEmpty);
    content->SetActive(!isEmpty);
    if (isEmpty) {
        shownCount = 0;
        return;
    }
    border->SetGrade(Item->G);
    itemInfo->SetActive(true);
    SwitchOff({lockStatus, lockByLevelStatus, repairStatus, expiredStatus});
    isPreview ? ShowPreview() : ShowItem();
}

void InventorySlotItem::ShowPreview() {
    const bool isAvatar = Item->MainItemType == MainItemType::Avatar;
    icon->object->SetActive(!isAvatar);
    if (!isAvatar) icon->sprite = ItemIcon(*Item);
    avatarIcon->Show(isAvatar ? Item->SIID : 0);
    SwitchOff({newItemStatus, equippedState});
    ShowLevel(false);
    numberUnitText->text = AmountOf(*Item);
}

void InventorySlotItem::ShowItem() {
    icon->object->SetActive(true);
    avatarIcon->Hide();
    icon->sprite = ItemIcon(*Item);
    equippedState->SetActive(Item->ISE);
    ShowLevel(Item->MainItemType == MainItemType::Weapons || Item->MainItemType == MainItemType::Rings);
    shownCount = Item->UN;
    numberUnitText->text = Item->UN >= 2 ? std::to_string(Item->UN) : "";
    // Material cells end here: lock, wear and expiry marks and the loading of the model belong to
    // the Normal mode.
    if (mode != ItemInformationMode::Normal) return;
    newItemStatus->SetActive(Item->ISN);
    ShowMarks();
    Watch();
}

void InventorySlotItem::ShowLevel(bool isShown) {
    itemLevel->object->SetActive(isShown);
    if (!isShown) return;
    // Grades count from 1, the colours from 0. With six colours grade 3 takes index 2, grade 0 is
    // raised to 1 and grade 9 lowered to 6. The clamp needs at least one entry in borderColors.
    const auto grade = std::clamp<std::size_t>(Item->G, 1, borderColors.size());
    itemLevel->color = borderColors.at(grade - 1);
    itemLevelText->text = Format(LocalizeSystem::GetText(StringKey::Title_level), Item->CurrentEnhanceLevel);
}

void InventorySlotItem::ShowMarks() {
    const auto& hero = NetworkManager::PlayerData;
    // The class goes before the level and the level before wear, so at most one mark is switched
    // on: a hero of level 3 sees the level lock on a worn-out item of LV 5. Without player data
    // both locks are passed over.
    if (hero && Item->IsLockByClassType(*hero)) {
        lockStatus->SetActive(true);
    } else if (hero && hero->CurrentCharacterLevel < Item->LV) {
        lockByLevelStatus->SetActive(true);
    } else {
        repairStatus->SetActive(IsWornOut(*Item));
    }
}

void InventorySlotItem::Watch() {
    if (mode != ItemInformationMode::Normal) return;
    // A locked item gets no expiry mark; its model is loaded all the same.
    const bool isLocked = lockStatus->IsSwitchedOn() || lockByLevelStatus->IsSwitchedOn();
    if (!isLocked && HasExpired(*Item)) {
        ShowExpired();
    } else if (!isLocked && Item->UT == UnitType::Expires) {
        CallAfter(static_cast<float>(Item->ExpiredDayRemain.TotalSeconds()),
                  {this, &InventorySlotItem::ShowExpired});
    }
    RetryItemModelLoad();
}

void InventorySlotItem::ShowExpired() { expiredStatus->SetActive(true); }

// ---- Its model

void InventorySlotItem::RetryItemModelLoad() {
    if (Item && Look()->HavePrefab && !Look()->IsLoadPrefabDone) LoadModel();
}

void InventorySlotItem::LoadModel() {
    loadingIcon->SetActive(true);
    Look()->LoadPrefab(false, {this, &InventorySlotItem::OnItemModelLoaded});
}

void InventorySlotItem::OnItemModelLoaded(const Shared<ItemIconData>& look) {
    constexpr float patience = 5;
    // The answer may come after the cell has been given another item, so a look that is no longer
    // its own is dropped.
    if (!Item || !loadingIcon || look != Look()) return;
    if (look->IsLoadPrefabDone) {
        icon->sprite = ItemIcon(*Item);
        return loadingIcon->SetActive(false);
    }
    const Callback<> retry{this, &InventorySlotItem::RetryItemModelLoad};
    // Removing a waiting retry first keeps it at one, however often an unfinished load answers.
    CancelCalls(retry);
    CallAfter(patience, retry);
}

// ---- Choosing

void InventorySlotItem::Select() {
    if (!Item) return;
    const bool isMaterial = mode == ItemInformationMode::Material_Enhance;
    // Relies on the order of InventoryActionMode: modes after Normal mean picking. Picking shows
    // the icon alone, a plain choice the effect alone, and a material both.
    const bool isPicked = isMaterial || InventoryPanel::Mode > InventoryActionMode::Normal;
    if (isPicked) selectedIcon->SetActive(true);
    if (isMaterial || !isPicked) selectedVfx->SetActive(true);
}

void InventorySlotItem::Deselect() {
    if (Item) SwitchOff({selectedIcon, selectedVfx});
}

void InventorySlotItem::HideSelectionEffect() { selectedVfx->SetActive(false); }

void InventorySlotItem::UpdateAvailableToSelect() { availableToSelect->SetActive(CanBePicked()); }

bool InventorySlotItem::CanBePicked() const {
    constexpr int unused = 100;
    const auto action = InventoryPanel::Mode;
    // Comes before the test for an item, so that empty cells qualify as well when receiving.
    if (action == InventoryActionMode::Receive_Item) return true;
    if (!Item) return false;
    switch (action) {
        case InventoryActionMode::Delete_Item:
            return !Item->ISE && IsSellable(*Item);
        case InventoryActionMode::Repair_Item:
            // Durability 99 can be repaired, 100 cannot.
            return Item->UT == UnitType::WearsOut && Item->DUR < unused;
        case InventoryActionMode::Share_Item:
            return !Item->ISE && !Item->ISD && Item->G >= 2 && Item->CS;
        default:
            return false;
    }
}

void InventorySlotItem::Click_Select() {
    if (loadingIcon->IsSwitchedOn() || (Item && Item->IsNotDifined)) return;
    newItemStatus->SetActive(false);
    // The icon serves as the state of picking: a tap on a picked cell asks for Remove, while a
    // plainly chosen cell, which shows the effect alone, sends Click again.
    onAction(selectedIcon->IsSwitchedOn() ? SlotActionType::Remove : SlotActionType::Click, this);
}
