#pragma once

#include "engine/canvas/text.h"
#include "game/ui/game_popup.h"

/// Asks an idle player whether he is still there. Who does not press the button in time leaves the match.
class WarningAfkPopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void OnRevealed(Any result) override;
    void Click_Confirm();

private:
    void Update() override;
    void Ask();
    void ShowCountdown(const std::string& seconds);
    void End();

    Ref<RectTransform> confirmButton;
    Vec4 confirmButtonPositionRange;  // from and to along x, then along y
    Ref<Text> confirmButtonText;
    float countdown = 10;  // seconds; -1: it no longer counts
};
