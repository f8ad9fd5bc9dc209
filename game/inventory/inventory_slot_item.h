#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/time/tween.h"
#include "game/data/game_data.h"
#include "game/player/avatar_picture.h"
#include "game/ui/grade_look.h"

using ItemRecord = struct Data3;

/// What a tap on a cell asks of its host.
ENUM(SlotActionType, Click, Remove, Hold, Swap)
/// Preview_Item only shows; the others carry the marks of an inventory and of materials.
ENUM(ItemInformationMode, Normal, Material_Enhance, Preview_Item)

/// The cell of an item, wherever one is shown: inventory/InventorySlotItem. Its host decides what taps mean.
///     Clone(cell, list)->Init(0, item, {}, ItemInformationMode::Preview_Item);
class InventorySlotItem : public Component {
public:
    using Action = Callback<SlotActionType, Ref<InventorySlotItem>>;

    /// Shows the cell, with or without an item.
    Ref<InventorySlotItem> Init(int index, const Shared<ItemRecord>& item, Action onAction,
                                ItemInformationMode mode);
    void SetItem(const Shared<ItemRecord>& item);
    /// After the item has changed.
    void Refresh();

    void Select();
    void Deselect();
    void HideSelectionEffect();
    /// Marks it when the action of the inventory can be done with its item.
    void UpdateAvailableToSelect();
    bool IsAvailableToSelect() const { return availableToSelect->IsSwitchedOn(); }

    void Click_Select();

    int Index = 0;
    Shared<ItemRecord> Item;

private:
    void OnEnabled() override;
    void OnDisabled() override;

    void ShowPreview();
    void ShowItem();
    void ShowMarks();
    void ShowLevel(bool isShown);
    /// Goes on with what comes later: the end of its time, and its model.
    void Watch();
    void ShowExpired();
    void LoadModel();
    void OnItemModelLoaded(const Shared<ItemIconData>& look);
    void RetryItemModelLoad();
    void PlayNewItemHint();
    void OnNewItemHintDone();
    const Shared<ItemIconData>& Look() const;
    bool CanBePicked() const;

    Ref<Object> slotBackground;
    Ref<Object> content;
    Vec3 startScale{0.3f, 0.3f, 0.3f};
    float showHintNewItemTime = 0.2f;
    Ease showHintNewItemEase = Ease::OutBack;
    Ref<GradeLook> border;
    std::vector<Color> borderColors;  // of the level, by grade
    Ref<Object> itemInfo;
    Ref<Image> icon;
    Ref<AvatarPicture> avatarIcon;
    Ref<Shape> itemLevel;
    Ref<Text> itemLevelText;
    Ref<Text> numberUnitText;
    Ref<Object> newItemStatus;
    Ref<Object> equippedState;
    Ref<Object> lockStatus;  // for another class
    Ref<Object> lockByLevelStatus;
    Ref<Object> repairStatus;
    Ref<Object> expiredStatus;
    Ref<Object> availableToSelect;
    Ref<Object> selectedIcon;
    Ref<Object> selectedVfx;
    Ref<Object> loadingIcon;

    Action onAction;
    ItemInformationMode mode = ItemInformationMode::Normal;
    Tween hintTween;
    int shownCount = -1;  // -1: never drawn
};
