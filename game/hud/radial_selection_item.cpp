#include "game/hud/radial_selection_item.h"

#include "game/data/game_data.h"
#include "game/hud/radial_selection_item_full.h"

COMPONENT(RadialSelectionItem, itemIcon, cooldownImage, normalColor, selectedColor, cooldownColor)

void RadialSelectionItem::Bind(const Shared<Data3>& item, const Ref<RadialSelectionItemFull>& full) {
    object->SetActive(true);
    const auto icon = GameData::ItemIconDatas.find(item->ResourceAssetId);
    const bool hasIcon = item->IsWeapon && icon != GameData::ItemIconDatas.end();
    if (hasIcon) itemIcon->sprite = Texture::Load(icon->second->ItemIcon);
    itemIcon->SetEnabled(hasIcon);
    full->onCooldownProgress = {this, &RadialSelectionItem::OnCooldownProgress};
    ShowColor();
}

void RadialSelectionItem::SetSelected(bool selected) {
    isSelected = selected;
    ShowColor();
}

void RadialSelectionItem::OnCooldownProgress(float remaining) {
    isCoolingDown = remaining > 0;
    cooldownImage->amount = 1 - remaining;
    ShowColor();
}

void RadialSelectionItem::ShowColor() {
    const Color color = isSelected ? selectedColor : isCoolingDown ? cooldownColor : normalColor;
    cooldownImage->color = color;
    itemIcon->color.a = isSelected ? 0 : color.a;  // the middle shows what is in hand
}
