#include "game/ui/tab_element.h"

#include "engine/canvas/canvas_group.h"
#include "engine/time/tween.h"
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

void TabElement::SlideFrom(const Object& other) {
    const auto group = tabSelected ? tabSelected->Get<CanvasGroup>() : nullptr;
    if (!group) return;
    const Vec3 way = (other.Position() - object->Position()) / object->Scale().x;
    group->offset = {way.x, way.y};
    Tween::To(group, &CanvasGroup::offset, {}, {.seconds = 0.18f, .ease = Ease::OutQuart});
}

void TabElement::OnPointerClick(const Touch&) {
    SoundManager::PlaySfx(SoundId::click_button, 1);
    onClick(index, false);
}
