#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/touch_handlers.h"

/// Jumps as soon as it is touched. Who has wings can slide on to the picture that appears then, and takes off
/// by lifting the finger there.
class JumpButton : public Component {
public:
    void PointerDownJump(const Touch& touch);
    void PointerUpJump();
    void PointerEnterFly(const Touch& touch) { LightUp(touch, true); }
    void PointerExitFly(const Touch& touch) { LightUp(touch, false); }

private:
    void OnStarted() override { Hide(); }
    void LightUp(const Touch& touch, bool isOver);
    void Hide();

    Ref<Graphic> flyIcon;
    Color flyIconSelectedColor;
    Ref<Object> indicatorFly;

    std::optional<std::int64_t> jumpPointerId;
    bool isOverFly = false;
};
