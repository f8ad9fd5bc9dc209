#pragma once

#include "game/core/string_key.h"
#include "game/data/protocol_enumerations.h"
#include "game/ui/tab_group.h"

class Dressing;
class InventoryGrid;
class InventoryPanel;
class InventorySlotEquip;
class ItemActions;
using CharacterRecord = struct Data2;
using ItemRecord = struct Data3;

/// Shows new players how to use what they own, and how a broken weapon is repaired.
class InventoryTour : public Component {
public:
    /// For a new player, once he owns another weapon and ring.
    static bool IsDue(const CharacterRecord& hero);

    /// As the inventory opens.
    void Begin();

private:
    using Step = void (InventoryTour::*)();
    void PointAt(const Ref<Object>& target, float size, TextKey text, int tooltipPosition, int shape,
                 Step next);
    void PointAtThing(InventoryTab tab, const Shared<ItemRecord>& thing, TextKey text, Step next);

    void SelectWeapon();
    void SwapWeapon();
    void OpenRings();
    void SelectRing();
    void PutOnRing();
    void OpenItems();
    void SelectItem();
    void PutInItem();
    void ShowWayBack();
    void End();

    void StartRepairGuide();
    void FinishRepairGuide();

    void Choose(const Shared<ItemRecord>& thing);
    const Ref<InventorySlotEquip>& RingPlace() const;
    const Ref<InventorySlotEquip>& ItemPlace() const;

    Ref<InventoryPanel> panel;
    Ref<InventoryGrid> grid;
    Ref<Dressing> dressing;
    Ref<ItemActions> actions;
    Ref<TabGroup> tabGroup;
    Ref<Object> ringsTab, itemsTab, backButtonInventory, openRepairModeButton, quickRepairButton;
    Ref<InventorySlotEquip> weaponPlace, inventoryItemCenterEquip, otherRingPlace, itemPlace, otherItemPlace;

    Shared<ItemRecord> shown;  // what the last step has pointed at
};
