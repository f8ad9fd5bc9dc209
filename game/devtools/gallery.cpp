/*
 * Switches the texts and pages of a gallery. OnCreated first pairs each text with its translation;
 * SetLanguage then writes through these pairs, and SetPage leaves one page active.
 */
#include "game/devtools/gallery.h"

#include "game/ui/tab_group.h"

using GalleryTranslation = Gallery::Translation;
RECORD(GalleryTranslation, english, vietnamese, thai)
COMPONENT(Gallery, translations, pages, language, page, SetLanguage, SetPage, Click_NextLanguage,
          Click_NextPage, Click_Again)

void Gallery::OnCreated() {
    for (const auto& text : object->GetAllBelow<Text>()) {
        // The English words in the scene are the key, so this must happen before SetLanguage
        // overwrites them. Texts without a match stay as they are.
        const auto found = std::ranges::find(translations, text->text, &Translation::english);
        // Keeps a pointer into translations, so that list must not grow or shrink afterwards.
        if (found != translations.end()) shown.push_back({text, &*found});
    }
    SetLanguage(language);
    SetPage(page);
    for (const auto& tabs : object->GetAllBelow<TabGroup>()) tabs->SelectTab(0, true);
}

void Gallery::SetLanguage(int newLanguage) {
    language = newLanguage;
    for (const auto& [text, translation] : shown) {
        // The order is that of the language numbers; anything but 0 to 2 would read past the
        // array.
        const std::string* words[] = {&translation->english, &translation->vietnamese, &translation->thai};
        text->text = *words[language];
    }
}

void Gallery::Click_Again() {
    pages[page]->SetActive(false);
    pages[page]->SetActive(true);
}

void Gallery::SetPage(int newPage) {
    page = newPage;
    for (int i = 0; i < static_cast<int>(pages.size()); ++i) pages[i]->SetActive(i == page);
}
