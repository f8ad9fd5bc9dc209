/*
 * Declares the cell for one look, whose marks are also its state: whether it is picked or can be
 * picked is read back from the objects on screen.
 */
#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/data/game_assets.h"
#include "game/inventory/inventory_slot_item.h"
#include "game/player/avatar_picture.h"
#include "game/ui/grade_look.h"

/// A look that the character owns. One that nobody can draw has no cell.
class AvatarSlotItem : public Component {
public:
    using Action = Callback<SlotActionType, Ref<AvatarSlotItem>>;

    Ref<AvatarSlotItem> Init(const Shared<ItemRecord>& item, Action onAction);
    void SetItem(const Shared<ItemRecord>& item);
    void Refresh();
    /// The look is not new any more.
    void Select();
    void Deselect();
    void UpdateAvailableToSelect();
    // As fresh as the last UpdateAvailableToSelect; Refresh resets it to false.
    bool IsAvailableToSelect() const { return availableToSelect->IsSwitchedOn(); }
    void RefreshEquippedMark();
    void Click_Select();

    // Assigning this directly does not redraw the cell; SetItem does both.
    Shared<ItemRecord> Item;

private:
    void ShowExpiry();
    void ShowExpired() { expiredStatus->SetActive(true); }

    Ref<GradeLook> background;
    Ref<Object> loading, content;
    Ref<AvatarPicture> icon;
    Ref<Text> itemNameText;
    Ref<Object> newItemStatus, equippedState, lockByLevelStatus, repairStatus, expiredStatus,
        availableToSelect, selectedIcon, selectedVfx;

    Action onAction;
};
