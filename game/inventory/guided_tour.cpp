// The inventory shows new players how to use what they own.
#include "engine/time/delayed_call.h"
#include "game/core/user_setting_manager.h"
#include "game/data/weapon_kinds.h"
#include "game/inventory/inventory_panel.h"
#include "game/offline/tutorial_controller.h"
#include "game/startup/game_manager.h"

namespace {

constexpr float cardSize = 252, buttonSize = 150;  // of highlights
constexpr int firstUnwornIndex = 3;                // what lies before is worn from the start

}  // namespace

// One guide at most begins per call, and the tour goes first. It is for levels 2 to 5, so a hero
// of level 6 with an expired weapon gets the repair guide even if the tour was never done.
void InventoryPanel::ShowGuides() {
    const auto& done = *UserSettingManager::Current;
    const int level = character->CurrentCharacterLevel;
    if (!done.IsTutorialInventoryDone && level >= 2 && level <= 5) {
        // The loading screen goes up here, and StartTour takes it down 0.1 seconds later.
        GameManager::Instance->ShowLoading(true, 1, false);
        TutorialController::Instance->ShowSkipInventory();
        CallAfter(0.1f, {this, &InventoryPanel::StartTour});
    } else if (!done.IsTutorialWeaponExpireDone && done.IsWeaponExpired) {
        TutorialController::Instance->ShowSkipInventory();
        PointAt(openRepairModeButton, cardSize, StringKey::Click_repairweapon, 1, 1,
                &InventoryPanel::StartRepairGuide);
    }
}

// The highlight is a square of the given size. The next step goes along as a callback bound to
// this panel, so each step names the one that follows it.
void InventoryPanel::PointAt(const Ref<Object>& target, float size, StringKey text, int tooltipPosition,
                             int shape, Step next) {
    TutorialController::Instance->PointAt(target, {size, size}, text, tooltipPosition, {this, next}, shape);
}

/// Without such a thing the tour ends here; only its skip button stays.
void InventoryPanel::PointAtFirst(InventoryTab tab, int leastIndex, StringKey text, Step next) {
    tabGroup->SelectTab(static_cast<int>(tab), false);
    for (const auto& item : ItemsOf(tab)) {
        // SEQ counts from 1, cells from 0. With a leastIndex of 1, a thing with SEQ 1 has index 0
        // and is passed over, while SEQ 2 will do. A SEQ beyond the cells has nothing to point at.
        if (item->SEQ - 1 < leastIndex || item->SEQ > std::ssize(itemCells)) continue;
        // Kept for TapTourCell, which needs the same cell when the following step begins.
        tutorialCellIndex = item->SEQ - 1;
        return PointAt(itemCells[tutorialCellIndex]->object, cardSize, text, 0, 0, next);
    }
    TutorialController::Instance->HideSkipInventory();
    TutorialController::Instance->ShowSkipInventory();
}

/// A second tap would take the choice back.
void InventoryPanel::TapTourCell() {
    if (selectedCell != itemCells[tutorialCellIndex]) itemCells[tutorialCellIndex]->Click_Select();
}

void InventoryPanel::StartTour() {
    GameManager::ShowLoading(false);
    for (const auto& item : ItemsOf(InventoryTab::Weapons)) {
        const int index = item->SEQ - 1;
        const auto& kind = KindOf(item->SubItemType);
        // Passes over the first three places, places without a cell, things with ISE set, and
        // weapons that are not main ones of this hero's class. SEQ 4 gives index 3, the first that
        // can pass.
        if (index < firstUnwornIndex || index >= std::ssize(itemCells) || item->ISE || !kind.isMain ||
            kind.user != static_cast<ClassType>(character->CID))
            continue;
        tutorialCellIndex = index;
        PointAt(itemCells[index]->object, cardSize, StringKey::Click_selectWeapon, 0, 0,
                &InventoryPanel::TourSelectWeapon);
    }
}

void InventoryPanel::TourSelectWeapon() {
    // Like the steps below, this one first does what the last highlight pointed at, then points at
    // the next thing.
    TapTourCell();
    PointAt(inventorySlotEquips[0]->SwapButton(), 100, StringKey::Click_swapWeapon, 5, 1,
            &InventoryPanel::TourSwapWeapon);
}

void InventoryPanel::TourSwapWeapon() {
    inventorySlotEquips[0]->Click_Swap();
    PointAt(ringsTab, buttonSize, StringKey::Click_ring, 2, 1, &InventoryPanel::TourOpenRings);
}

void InventoryPanel::TourOpenRings() {
    PointAtFirst(InventoryTab::Rings, 1, StringKey::Click_selectRing, &InventoryPanel::TourSelectRing);
}

void InventoryPanel::TourSelectRing() {
    TapTourCell();
    PointAt(inventoryItemCenterEquip->object, cardSize, StringKey::Click_equipitem, 2, 0,
            &InventoryPanel::TourPutOnRing);
}

void InventoryPanel::TourPutOnRing() {
    inventoryItemCenterEquip->Click_Swap();
    PointAt(itemsTab, buttonSize, StringKey::Click_item, 2, 1, &InventoryPanel::TourOpenItems);
}

void InventoryPanel::TourOpenItems() {
    // The least index is 0 here, so an item in the very first place will do, unlike with rings.
    PointAtFirst(InventoryTab::Items, 0, StringKey::Click_selectitem, &InventoryPanel::TourSelectItem);
}

void InventoryPanel::TourSelectItem() {
    TapTourCell();
    PointAt(inventorySlotEquips[3]->object, cardSize, StringKey::Click_equipitem, 1, 0,
            &InventoryPanel::TourPutInItem);
}

void InventoryPanel::TourPutInItem() {
    inventorySlotEquips[3]->Click_Swap();
    PointAt(backButtonInventory, buttonSize, StringKey::Click_exit, 4, 1, &InventoryPanel::EndTour);
}

void InventoryPanel::EndTour() {
    // From now on ShowGuides no longer starts the tour and can go on to the repair guide.
    UserSettingManager::Current->IsTutorialInventoryDone = true;
    TutorialController::Instance->HideSkipInventory();
    Click_DefaultClosePopup();
}
