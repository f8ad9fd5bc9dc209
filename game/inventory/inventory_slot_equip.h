#pragma once

#include "engine/canvas/image.h"
#include "engine/time/tween.h"
#include "game/data/data3.h"
#include "game/inventory/inventory_slot_item.h"
#include "game/ui/grade_look.h"

/// A place where the character wears something. What a tap means decides the screen that shows it.
class InventorySlotEquip : public Component {
public:
    using Action = Callback<SlotActionType, Ref<InventorySlotEquip>>;

    void Init(int index, const Shared<ItemRecord>& item, Action onAction);
    /// Another kind of thing pops in.
    void SetItem(const Shared<ItemRecord>& item);
    void Refresh();
    void Select();
    void Deselect();
    bool IsSelected() const { return selected->IsSwitchedOn(); }
    /// That the thing which the player is placing fits here.
    void ShowSwapHint(bool show);
    void ShowSwapButton();
    const Ref<Object>& SwapButton() const { return swapButton; }
    void Click_Select();
    void Click_Swap();

    int Index = 0;
    Shared<ItemRecord> Item;

private:
    void OnEnabled() override;
    void ShowIcon();
    void ShowExpiry();
    void ShowExpired() { expiredStatus->SetActive(true); }
    void PlayChangeHint();
    void OnChangeHintDone();

    bool activeSlot = true;  // in use on this screen
    Ref<Object> slotBackground, content;
    Vec3 startScale{0.3f, 0.3f, 0.3f};
    float showHintNewItemTime = 0.2f;
    Ease showHintNewItemEase = Ease::OutBack;
    Ref<GradeLook> border;
    Ref<Object> selected, itemInfo;
    Ref<Image> icon;
    Ref<Object> repairStatus, expiredStatus, removeButton, swapButton, suggest;

    Tween hintTween;
    Action onAction;
};
