#include "game/ui/closes_outside.h"

#include "engine/canvas/rect_transform.h"
#include "engine/input/touches.h"

COMPONENT(ClosesOutside)

void ClosesOutside::Update() {
    const auto rect = object->Get<RectTransform>()->ScreenRect();
    const auto isOutside = [&](const Touch& touch) { return touch.isNew && !rect.Contains(touch.position); };
    if (std::ranges::any_of(Touches::All(), isOutside)) object->SetActive(false);
}
