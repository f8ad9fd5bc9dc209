#pragma once

#include "engine/canvas/rect_transform.h"

/// Gives a rectangle the anchors, place and size of another one, which marks where it should be.
void PlaceLike(const Ref<RectTransform>& rect, const Ref<RectTransform>& mark);
