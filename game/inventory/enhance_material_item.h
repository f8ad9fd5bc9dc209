#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/data/data3.h"
#include "game/data/supplies.h"
#include "game/inventory/inventory_slot_item.h"

/// A kind of supply that enhancing takes: how much of it is needed and there. Some may be left out.
class EnhanceMaterialItem : public Component {
public:
    using Action = Callback<SlotActionType, Ref<EnhanceMaterialItem>>;

    void Init(int siid, Action onAction);
    /// It may have been bought meanwhile. What is chosen stays chosen.
    void Recount() { Count(Item->SIID); }
    void SetRequiredCount(int required);
    /// False: it is chosen and there is too little of it.
    bool HasEnough() const { return !object->IsSwitchedOn() || !IsSelected || OwnedCount >= requiredCount; }
    bool IsOptional() const { return Item->SIID == stabilizerKind || Item->SIID == transfuserKind; }
    int Missing() const { return requiredCount - OwnedCount; }
    /// Takes what is needed out of the stacks, from the first one on.
    void ConsumeSelected(std::vector<Shared<ItemRecord>>& items);
    void Click_Select();

    Shared<ItemRecord> Item;  // stands in for it when there is none
    int OwnedCount = 0;
    bool IsSelected = false;

private:
    void Count(int siid);
    void ShowSelection();

    int grade = 1;  // of its kind, also when there is none to tell it
    Ref<GradeLook> border;
    Ref<Image> icon;
    Ref<Text> numberUnitText;
    Color numberUnitNormalColor;
    Color numberUnitWarningColor;
    Ref<Object> unselectedIcon;
    Ref<Object> selectedIcon;
    Ref<Object> buyMoreIcon;

    Action onAction;
    int requiredCount = 0;
};
