#pragma once

#include "game/ui/game_popup.h"

/// Lets the player choose the language of the interface, which changes when the popup closes.
class SelectLanguagePopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Hide(Any result) override;
    void Click_BackgroundPopup() override { CloseWithClick(); }

private:
    /// A match that begins takes the open list away.
    void OnDestroyed() override { Apply(); }
    static void Apply();
};
