#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/time/tween.h"

/// The piece on the chosen tab: it slides there from the tab that was chosen before.
class TabPiece : public Component {
private:
    void OnEnabled() override;
    void OnDisabled() override;

    Tween tween;

    static inline Ref<Object> lastTabs;  // where one was seen last
    static inline Vec3 lastPlace;
};
