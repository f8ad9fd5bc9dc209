/*
 * Applies the language noted in SaveLoadData once the popup hides or is destroyed, and not while
 * the player still taps through the list.
 */
#include "game/ui/select_language_popup.h"

#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"

COMPONENT(SelectLanguagePopup)

void SelectLanguagePopup::Show(bool, Any data, Callback<Any> onClosed, bool dim) {
    GamePopup::Show(false, data, onClosed, dim);
}

void SelectLanguagePopup::Hide(Any result) {
    auto& chosen = SaveLoadData::Data.CurrentLanguageType;
    // Without a choice the current language is noted, and Apply then finds nothing to change.
    if (chosen == LanguageType::None) chosen = LocalizeSystem::CurrentLanguage;
    Apply();
    GamePopup::Hide(result);
}

void SelectLanguagePopup::Apply() {
    const auto chosen = SaveLoadData::Data.CurrentLanguageType;
    if (chosen != LanguageType::None && chosen != LocalizeSystem::CurrentLanguage)
        LocalizeSystem::ApplyLanguage();
}
