/*
 * Keeps one colour slot selected through a reference that the slots share. A click on another slot
 * flips the marks of both and stores the new one before the skin manager is told.
 */
#include "game/characters/weapon_skins/color_slot.h"

#include "game/characters/weapon_skins/weapon_skin_manager.h"

COMPONENT(ColorSlot, Click_Select)

void ColorSlot::Click_Select() {
    if (currentSlot == this) return;
    if (currentSlot) currentSlot->ShowSelection(!currentSlot->isSelected);
    ShowSelection(!isSelected);
    currentSlot = this;
    if (WeaponSkinManager::Instance) WeaponSkinManager::Instance->OnColorSlotSelected();
}

void ColorSlot::ShowSelection(bool selected) {
    isSelected = selected;
    if (const auto mark = object->Child(0)) mark->SetActive(selected);
}

void ColorSlot::SetColor(Color color) {
    Swatch()->color = color;
    object->SetActive(color.a != 0);
}
