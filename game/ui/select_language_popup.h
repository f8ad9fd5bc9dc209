#pragma once

#include "game/core/language_type.h"
#include "game/ui/game_popup.h"

/// Lets the player choose the language of the interface, which changes when the popup closes.
class SelectLanguagePopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Hide(Any result) override;
    void Click_BackgroundPopup() override { CloseWithClick(); }

private:
    LanguageType languageAtOpen = LanguageType::None;
};
