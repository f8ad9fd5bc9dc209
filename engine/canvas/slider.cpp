/*
 * Turns a finger's place along the handle's parent into a value, and the value into anchors of
 * fill and handle. SetValueSilently limits the value and moves both; SetValue only adds the event.
 */
#include "engine/canvas/slider.h"

#include "engine/canvas/canvas_group.h"

COMPONENT(Slider, minimum, maximum, wholeNumbers, interactable, changed, value, fill, handle, SetValue)

void Slider::SetValue(float value) {
    const float before = this->value;
    SetValueSilently(value);
    // Compared after limiting and rounding, so a drag within one whole number raises nothing.
    if (this->value != before) changed(this->value);
}

void Slider::SetValueSilently(float value) {
    // std::clamp needs its bounds in order; with maximum below minimum the value becomes minimum.
    value = std::clamp(value, minimum, std::max(minimum, maximum));
    this->value = wholeNumbers ? std::round(value) : value;
    // From 0 to 10, a value of 4 gives 0.4; an empty range gives 0 instead of a division by zero.
    const float share = maximum > minimum ? (this->value - minimum) / (maximum - minimum) : 0;
    if (fill) fill->anchorMax.x = share;
    if (handle) handle->anchorMin.x = handle->anchorMax.x = share;
}

bool Slider::TakesDrag(Vec2 way) const { return handle && std::abs(way.x) > std::abs(way.y); }

/// None for a finger that has come down beside it, which it leaps to.
Vec2 Slider::WayToHandle(const Touch& touch) const {
    const Rect place = handle ? handle->ScreenRect() : Rect();
    return place.Contains(touch.start) ? place.Center() - touch.start : Vec2();
}

void Slider::OnPointerClick(const Touch& touch) {
    if (WayToHandle(touch) == Vec2()) Follow(touch.position);
}

void Slider::Follow(Vec2 place) {
    if (!handle || !interactable || !CanvasGroup::AllowUse(*object)) return;
    const auto track = handle->object->Parent()->Get<RectTransform>();
    const Rect rect = track->LocalRect();
    SetValue(Mix(minimum, maximum, (track->FromScreen(place).x - rect.xMin) / rect.width));
}
