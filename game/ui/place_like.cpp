/*
 * Copies the layout by value, so a mark that moves later does not take the rectangle along.
 */
#include "game/ui/place_like.h"

void PlaceLike(const Ref<RectTransform>& rect, const Ref<RectTransform>& mark) {
    rect->anchorMin = mark->anchorMin;
    rect->anchorMax = mark->anchorMax;
    rect->pivot = mark->pivot;
    rect->anchoredPosition = mark->anchoredPosition;
    rect->size = mark->size;
}
