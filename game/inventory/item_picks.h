#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "game/data/data3.h"

/// What a tap on an item of the inventory does.
ENUM(InventoryActionMode, None, Normal, Delete_Item, Repair_Item, Share_Item, Receive_Item)

/// What the player has picked to delete, repair, share or take it all at once. Its bar says how much that is
/// and what it costs.
class ItemPicks : public Component {
public:
    using Items = std::vector<Shared<ItemRecord>>;

    void Begin(InventoryActionMode wanted);
    void End();
    /// None while nothing is picked.
    InventoryActionMode Mode() const { return mode; }

    /// Says what speaks against one more.
    bool MayAdd(const ItemRecord& item) const;
    void Add(const Shared<ItemRecord>& item);
    /// False when it was not picked.
    bool Drop(const Shared<ItemRecord>& item);
    void Clear();

    const Items& All() const { return items; }
    int Cost() const;

private:
    int RoomIn(InventoryTab tab) const;
    void Show();

    Ref<Shape> bottomTitleBg;
    std::vector<Paint> bottomTitleBgColors;  // of deleting, repairing, sharing, taking
    Ref<Text> bottomTitleText;
    Ref<Image> bottomTitleIcon;
    std::vector<Shared<Texture>> bottomTitleIconSprites;
    Ref<Text> bottomContentText;
    Ref<Object> confirmDeleteButton, confirmRepairButton, quickRepairButton, confirmShareButton,
        confirmReceiveButton;

    InventoryActionMode mode = InventoryActionMode::None;
    Items items;
    int shareLimit = 0;
};
