#pragma once

#include "engine/canvas/grid_layout.h"
#include "engine/canvas/scroll_view.h"
#include "game/inventory/inventory_slot_item.h"

/// Cells of what may be used up. The one that was tapped last is focused: its card is open.
class MaterialList : public Component {
public:
    /// Empty cells fill what is seen of the list.
    void Build(const std::vector<Shared<ItemRecord>>& candidates, const InventorySlotItem::Action& onAction);
    /// The next list begins with these, if they are still there: a lost connection loads all things anew.
    void Remember(const std::vector<Ref<InventorySlotItem>>& chosen);
    bool HasRemembered() const { return !remembered.empty(); }
    void ScrollToStart();
    /// The first one that can be used up; none when there is nothing.
    Ref<InventorySlotItem> FirstFreeCell() const;

    /// The one before keeps its mark when it is chosen.
    void Focus(const Ref<InventorySlotItem>& cell);
    void ClearFocus();
    Ref<InventorySlotItem> focusedCell;

private:
    void OnCreated() override;

    Ref<ScrollView> inventoryScrollRect;
    Ref<GridLayout> layout;
    Vec2 cellSize;  // at least
    Ref<InventorySlotItem> inventorySlotItemPrefab;

    std::vector<Ref<InventorySlotItem>> materialCells;
    std::vector<std::int64_t> remembered;  // numbers of things
};
