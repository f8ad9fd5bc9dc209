/*
 * Watches the touches each frame and closes once one has begun outside the rectangle and a finger
 * is lifted.
 */
#include "game/ui/closes_outside.h"

#include "engine/canvas/rect_transform.h"
#include "engine/input/touches.h"

COMPONENT(ClosesOutside, closed)

void ClosesOutside::Close() {
    // Hidden first, so that listeners of closed already find it inactive.
    object->SetActive(false);
    closed();
}

void ClosesOutside::Update() {
    const auto rect = object->Get<RectTransform>()->ScreenRect();
    for (const auto& touch : Touches::All()) {
        isTapped |= touch.isNew && !rect.Contains(touch.position);
        if (isTapped && touch.isLifted) return Close();
    }
}
