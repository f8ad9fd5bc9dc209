#pragma once

#include "engine/data/any.h"
#include "game/inventory/inventory_slot_item.h"
#include "game/inventory/item_picks.h"

class Dressing;
class HeroGear;
class InventoryCard;
class InventoryGrid;
class InventoryPanel;
class PendingChanges;
class TabOrders;
class Wardrobe;
class WornItems;

/// Deletes, repairs, shares or takes several things at once. InventoryPanel::Mode tells which of it the
/// player does now.
class ItemActions : public Component {
public:
    void ShowButtonsFor(InventoryTab tab);

    void Pick(const Ref<InventorySlotItem>& cell);
    /// After another screen, such as the shop when gold was missing. False: nothing had been begun.
    bool GoOn();
    /// Shows things that were loaded anew by a lost connection. What is still there stays picked.
    void KeepPicksOver(const std::function<void()>& show);
    /// Taps choose one thing again.
    void End();

    void Click_OpenDeleteItemMode();
    void Click_OpenRepairItemMode() { Begin(InventoryActionMode::Repair_Item); }
    void Click_OpenShareItemMode();
    void Click_OpenReceiveItemMode();
    void Click_BackToNormalMode();
    void Click_DeleteItemsSelected() { Confirm(0, &ItemActions::OnMoved); }
    void Click_RepairItemsSelected();
    void Click_QuickRepairItems();
    void Click_ShareItemsSelected();
    void Click_ReceiveItemsSelected() { Confirm(0, &ItemActions::OnMoved); }

private:
    void Begin(InventoryActionMode mode);
    void BeginOnceSaved(InventoryActionMode mode);
    void ForgetSharesOfOtherDays();
    /// False when the hero lacks gold.
    bool Confirm(int price, void (ItemActions::*onClosed)(Any result));
    void OnMoved(Any result);
    void OnRepaired(Any result);
    void OnQuicklyRepaired(Any result);

    Ref<InventoryPanel> panel;
    Ref<ItemPicks> picks;
    Ref<InventoryGrid> grid;
    Ref<InventoryCard> card;
    Ref<HeroGear> gear;
    Ref<Dressing> dressing;
    Ref<Wardrobe> wardrobe;
    Ref<WornItems> worn;
    Ref<TabOrders> orders;
    Ref<PendingChanges> changes;
    Ref<Object> openDeleteModeButton, openRepairModeButton, openShareModeButton, openReceiveModeButton;
};
