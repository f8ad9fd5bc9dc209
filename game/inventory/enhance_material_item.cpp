/*
 * Shows how much of one kind of supply is needed and owned, and takes the needed amount out of a
 * list of stacks. Init has to run first, because the other methods read Item, which Count fills.
 */
#include "game/inventory/enhance_material_item.h"

#include "engine/data/format.h"
#include "game/data/item_look.h"
#include "game/inventory/equipment.h"
#include "game/net/network_manager.h"

COMPONENT(EnhanceMaterialItem, grade, border, icon, numberUnitText, numberUnitNormalColor,
          numberUnitWarningColor, unselectedIcon, selectedIcon, buyMoreIcon, Click_Select)

void EnhanceMaterialItem::Init(int siid, Action onAction) {
    object->SetActive(true);
    this->onAction = std::move(onAction);
    // Comes before the selection, since IsOptional reads Item. What is not optional starts
    // selected.
    Count(siid);
    IsSelected = !IsOptional();
    SetRequiredCount(0);
}

void EnhanceMaterialItem::Count(int siid) {
    Item = nullptr;
    OwnedCount = 0;
    for (const auto& stack : ItemsOf(*NetworkManager::PlayerData, InventoryTab::Items)) {
        if (stack->SIID != siid) continue;
        Item = stack;
        // Stacks of 3 and 5 give 8, while Item is the last stack found.
        OwnedCount += stack->UN;
    }
    constexpr int counted = static_cast<int>(UnitType::Counted), upgrade = 301;
    // Keeps Item from being null when nothing is owned, so its kind, grade and icon can still be
    // read.
    if (OwnedCount == 0) Item = Share(ItemRecord(siid, 3, grade, 1, counted, upgrade, ""));
    border->SetGrade(Item->G);
    icon->sprite = Texture::Load(ItemLook(Item->ResourceAssetId)->ItemIcon);
}

void EnhanceMaterialItem::SetRequiredCount(int required) {
    requiredCount = required;
    numberUnitText->text = Format("{0}/{1}", required, OwnedCount);
    numberUnitText->color = OwnedCount < required ? numberUnitWarningColor : numberUnitNormalColor;
    ShowSelection();
}

void EnhanceMaterialItem::ShowSelection() {
    selectedIcon->SetActive(IsSelected);
    unselectedIcon->SetActive(!IsSelected);
    buyMoreIcon->SetActive(IsSelected && OwnedCount < requiredCount);
}

void EnhanceMaterialItem::Click_Select() {
    if (Item->IsNotDifined) return;
    // What is not optional stays selected, but its click is still reported.
    if (IsOptional()) IsSelected = !IsSelected;
    ShowSelection();
    onAction(SlotActionType::Click, this);
}

void EnhanceMaterialItem::ConsumeSelected(std::vector<Shared<ItemRecord>>& items) {
    if (!IsSelected || requiredCount == 0) return;
    OwnedCount = 0;
    // If 5 are needed from stacks of 3 and 4, the first is used up and erased and the second keeps
    // 2. OwnedCount ends at 2 and requiredCount at 0.
    std::erase_if(items, [this](const Shared<ItemRecord>& stack) {
        if (stack->SIID != Item->SIID) return false;
        const int taken = std::min(stack->UN, requiredCount);
        stack->UN -= taken;
        requiredCount -= taken;
        OwnedCount += stack->UN;
        return stack->UN < 1;
    });
}
