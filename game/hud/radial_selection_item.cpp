/*
 * Draws one part of the closed wheel from two facts, whether it is selected and whether it is
 * cooling down, and both paths end in ShowColor. Progress arrives from the matching button of the
 * open wheel, through the callback that Bind sets.
 */
#include "game/hud/radial_selection_item.h"

#include "game/data/item_look.h"
#include "game/hud/radial_selection_item_full.h"
#include "game/weapons/item_icon.h"

COMPONENT(RadialSelectionItem, itemIcon, cooldownImage, normalColor, selectedColor, cooldownColor)

void RadialSelectionItem::Bind(const Shared<ItemRecord>& item, const Ref<RadialSelectionItemFull>& full) {
    object->SetActive(true);
    if (item->IsWeapon) itemIcon->sprite = ItemIcon(*item);
    itemIcon->SetEnabled(item->IsWeapon);
    full->onCooldownProgress = {this, &RadialSelectionItem::OnCooldownProgress};
    ShowColor();
}

void RadialSelectionItem::SetSelected(bool selected) {
    isSelected = selected;
    ShowColor();
}

void RadialSelectionItem::OnCooldownProgress(float remaining) {
    isCoolingDown = remaining > 0;
    // The gauge fills as the wait runs out: with 0.25 remaining it stands at 0.75.
    cooldownImage->amount = 1 - remaining;
    ShowColor();
}

void RadialSelectionItem::ShowColor() {
    // Selection outranks the cooldown, so a selected part keeps its colour while its gauge still
    // moves.
    const Color color = isSelected ? selectedColor : isCoolingDown ? cooldownColor : normalColor;
    cooldownImage->color = color;
    itemIcon->color.a = isSelected ? 0 : color.a;  // the middle shows what is in hand
}
