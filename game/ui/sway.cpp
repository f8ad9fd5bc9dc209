/*
 * Swings the rectangle between its place and place + way.
 */
#include "game/ui/sway.h"

COMPONENT(Sway, way, seconds)

void Sway::OnEnabled() {
    const auto rect = object->Get<RectTransform>();
    place = rect->anchoredPosition;
    tween = Tween::To(rect, &RectTransform::anchoredPosition, place + way,
                      {.seconds = seconds, .ease = Ease::OutQuart, .passes = 0, .loop = Loop::Yoyo});
}

void Sway::OnDisabled() {
    tween.Kill();
    // Without this the next OnEnabled would take a point on the way for its place.
    object->Get<RectTransform>()->anchoredPosition = place;
}
