/*
 * Passes a tap on with the index from Setup, which must come first. The tap does not change the
 * look; that is left to whoever calls SetSelected.
 */
#include "game/ui/tab_element.h"

#include "game/core/sound_manager.h"

COMPONENT(TabElement, tabNormal, tabSelected)

void TabElement::Setup(int index, Callback<int, bool> onClick) {
    if (!tabNormal && !tabSelected) {
        tabNormal = object->Child(0);
        tabSelected = object->Child(1);
    }
    this->index = index;
    this->onClick = std::move(onClick);
    SetSelected(false);
}

void TabElement::SetSelected(bool selected) {
    if (tabNormal) tabNormal->SetActive(!selected);
    if (tabSelected) tabSelected->SetActive(selected);
}

void TabElement::OnPointerClick(const Touch&) {
    SoundManager::PlaySfx(SoundId::click_button);
    // False is the force of TabGroup::SelectTab, so a tap on the current tab does nothing more.
    onClick(index, false);
}
