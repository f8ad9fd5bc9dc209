#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/canvas/touch_handlers.h"
#include "game/core/language_type.h"

/// One language of SelectLanguagePopup. A tap notes the choice at once.
class SelectLanguageElement : public Component, public PressHandler {
public:
    void SetSelected(bool selected);
    void OnPointerClick(const Touch&) override;

private:
    void OnStarted() override;

    static inline Ref<SelectLanguageElement> selectedElement;

    LanguageType languageType = LanguageType::English;
    Ref<Image> icon;
    Shared<Texture> iconNormalSprite, iconSelectSprite;
    Ref<Text> label;
    Color labelNormalColor, labelSelectColor;
    Ref<Object> selectedLook;  // seen while it is chosen
};
