#include "game/characters/weapon_skins/strip_slider.h"

COMPONENT(StripSlider, content, length, moved)

// Code may have put it beyond its ends; it comes back with the first touch.
void StripSlider::Slide(float way) {
    auto& place = content->anchoredPosition.x;
    place = std::clamp(place + way, -length, 0.f);
}

void StripSlider::OnPointerClick(const Touch& touch) {
    const auto rect = object->Get<RectTransform>();
    Slide(rect->LocalRect().Center().x - rect->FromScreen(touch.position).x);
}

void StripSlider::LateUpdate() {
    if (std::exchange(before, content->anchoredPosition.x) != content->anchoredPosition.x) moved();
}
