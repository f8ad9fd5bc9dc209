#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/time/tween.h"
#include "game/data/protocol_enumerations.h"

/// What helps or harms the local player, and how long still.
class BuffIcon : public Component {
public:
    /// Without a duration it stays, covered unless emptyCountdown is set.
    void ShowBuff(::BuffType type, float duration, bool emptyCountdown);
    void SetCountdownFill(bool empty) { buffCountdown->fillAmount = empty ? 0 : 1; }
    /// Dims it until a passive skill can help again.
    void StartCooldown(float cooldownTime, Callback<> cooldownCallback);
    /// For a new life. False when its time was limited: then it has gone back to the HUD.
    bool Refresh();
    /// It is not shown any more.
    void Stop();

    ::BuffType BuffType = {};

private:
    void Return();

    Ref<CanvasGroup> canvasGroup;
    Ref<Image> buffIcon;
    Ref<Image> buffCountdown;
    Ref<Graphic> ground;
    Color buffColor, debuffColor;

    float duration = 0;
    bool emptyCountdown = false;
    Tween countdown;
};
