/*
 * Shows a language in its own font and keeps one choice among all elements. They share
 * selectedElement: SetSelected(true) switches the former one off, notes the language in
 * SaveLoadData and takes its place.
 */
#include "game/ui/select_language_element.h"

#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/sound_manager.h"

COMPONENT(SelectLanguageElement, languageType, icon, iconNormalSprite, iconSelectSprite, label,
          labelNormalColor, labelSelectColor, selectedLook)

void SelectLanguageElement::OnStarted() {
    const auto& font =
        LocalizeSystem::GetFontDataForLanguage(languageType, FontTextStyle::Normal, MaterialStyle::Normal);
    if (!font.fontAsset.empty()) label->font = font.fontAsset;
    if (font.materialAsset) label->material = *font.materialAsset;
    label->text = LocalizeSystem::GetTextByName(NameOf(languageType));

    const auto stored = SaveLoadData::Data.CurrentLanguageType;
    // While no choice is stored, the element of the current language counts as chosen.
    SetSelected(languageType == (stored == LanguageType::None ? LocalizeSystem::CurrentLanguage : stored));
}

void SelectLanguageElement::SetSelected(bool selected) {
    icon->sprite = selected ? iconSelectSprite : iconNormalSprite;
    icon->color = label->color = selected ? labelSelectColor : labelNormalColor;
    if (selectedLook) selectedLook->SetActive(selected);
    // The nested call for the former element ends here, so it does not write its own language.
    if (!selected) return;
    // Without the second test, another tap on the chosen element would switch its look off.
    if (selectedElement && selectedElement != this) selectedElement->SetSelected(false);
    SaveLoadData::Data.CurrentLanguageType = languageType;
    selectedElement = this;
}

void SelectLanguageElement::OnPointerClick(const Touch&) {
    SoundManager::PlaySfx(SoundId::click_button);
    SetSelected(true);
}
