#pragma once

#include "engine/canvas/grid_layout.h"
#include "engine/canvas/scroll_view.h"
#include "game/data/inventory_records.h"
#include "game/inventory/avatar_slot_item.h"
#include "game/inventory/inventory_slot_item.h"

/// The cells of the tab that is open: places where things lie, or the looks of the hero. Each tab comes back
/// as the player has left it.
class InventoryGrid : public Component {
public:
    using Items = std::vector<Shared<ItemRecord>>;

    /// Who hears of taps.
    void Begin(InventorySlotItem::Action onThing, AvatarSlotItem::Action onLook);
    /// Another hero comes, who has left no tab yet.
    void Forget() { views.clear(); }

    void Open(InventoryTab tab, int count);
    void Show(const Items& items);
    /// Marks what the present action can be done with.
    void MarkAvailable();

    /// None when the thing does not lie in the open tab.
    Ref<InventorySlotItem> CellOf(const ItemRecord& item) const;
    void ScrollTo(const InventorySlotItem& cell);
    /// What was chosen there last, or the first thing.
    Ref<InventorySlotItem> CellToBeginWith(const Items& items) const;
    void NoteChoice(const InventorySlotItem& cell) { views[tab].chosen = cell.Index; }

    const std::vector<Ref<AvatarSlotItem>>& Looks() const { return lookCells; }

private:
    void OnCreated() override;
    template <class Cell>
    void Prepare(std::vector<Ref<Cell>>& cells, int count, const Ref<Cell>& original, const auto& begin);

    Ref<ScrollView> list;
    Ref<GridLayout> layout;
    Ref<InventorySlotItem> thing;  // the templates of both kinds of cells
    Ref<AvatarSlotItem> look;
    Vec2 thingSize, lookSize;

    struct View {
        int chosen = -1;  // its index
        Vec2 position;
    };
    std::map<InventoryTab, View> views;
    InventoryTab tab = InventoryTab::None;
    int placeCount = 0;
    std::vector<Ref<InventorySlotItem>> thingCells;
    std::vector<Ref<AvatarSlotItem>> lookCells;
    InventorySlotItem::Action onThing;
    AvatarSlotItem::Action onLook;
};
