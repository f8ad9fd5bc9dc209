/*
 * Hands a position from one piece to the next through static fields, so the old piece must be
 * disabled before the new one is enabled. A piece under another grandparent than the last appears
 * without sliding.
 */
#include "game/ui/tab_piece.h"

COMPONENT(TabPiece)

void TabPiece::OnEnabled() {
    tween.Kill();
    const auto group = object->Get<CanvasGroup>();
    group->offset = {};
    if (object->Parent()->Parent() != lastTabs) return;
    const Vec3 way = (lastPlace - object->Position()) / object->Scale();
    group->offset = {way.x, way.y};
    tween = Tween::To(group, &CanvasGroup::offset, {}, {.seconds = 0.18f, .ease = Ease::OutQuart});
}

void TabPiece::OnDisabled() {
    lastTabs = object->Parent()->Parent();
    lastPlace = object->Position();
}
