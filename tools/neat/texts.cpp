/*
 * Goes through the graphics from back to front and reports texts that lie beyond the screen, over
 * each other or under something small, or whose words look wrong. Watch judges a text only if it
 * has the same place as in the call before, then hands it to CheckWords and CheckCover. The order
 * of the list carries the checks: what follows a text may hide it, and what lies between two texts
 * may separate them. NameOf links a text to its former place.
 */
#include "tools/neat/texts.h"

#include <regex>

#include "engine/canvas/shape.h"
#include "engine/data/format.h"
#include "engine/draw/screen.h"
#include "game/core/localize_system.h"
#include "game/ui/game_popup.h"
#include "tests/text_check.h"

void Texts::Watch(const std::vector<Seen>& all) {
    struct Letters {
        std::string name;
        Rect place;
        std::size_t at;
    };
    std::vector<Letters> texts;
    std::map<std::string, Rect> places;
    for (std::size_t i = 0; i < all.size(); ++i) {
        if (TextOf(all[i]).empty() || all[i].alpha < 0.5f) continue;
        const auto name = NameOf(all[i]);
        // Noted before anything is skipped, so a text that is new or still moves can be judged in
        // the next call if it stays.
        places[name] = all[i].whole;
        const auto before = places_.find(name);
        if (before == places_.end() || before->second != all[i].whole) continue;
        const auto letters = LettersOf(all[i]), seen = Common(letters, all[i].visible);
        const std::span above = std::span(all).subspan(i + 1);
        if (Area(seen) < 100 || IsHidden(seen, above)) continue;
        CheckWords(all[i], name);
        // Letters in a list may lie outside, as the player can scroll them in. One square pixel is
        // left for rounding.
        if (!all[i].isInList &&
            Area(Common(letters, {0, 0, Screen::width, Screen::height})) < Area(letters) - 1)
            report_("leaves the screen", name);
        for (const auto& other : texts) {
            const auto both = Common(seen, other.place);
            // For texts at 3 and 7 these are the graphics 4, 5 and 6. If a solid one of them hides
            // the shared area, the lower text does not show through there.
            const auto between = std::span(all).subspan(other.at + 1, i - other.at - 1);
            if (both.width > 8 && both.height > 8 && !IsHidden(both, between))
                report_("lies over another text", Join(name, " over ", other.name));
        }
        CheckCover(all[i], name, seen, above);
        texts.push_back({name, seen, i});
    }
    places_ = std::move(places);
    for (const auto& fault : TextCheck::Faults()) report_("does not fit", fault);
}

void Texts::CheckWords(const Seen& seen, const std::string& name) {
    static const std::regex odd(
        "\\bnil\\b|\\bnull\\b|\\bnan\\b|\\binf\\b|\\{\\d|%[ds]|\\w_\\w|\\d{10}|^-\\d");
    // The character before the number must not belong to a longer one: "1 days" is caught, "11
    // days" and "0.2 day" are not.
    static const std::regex wrongNumber(  // "1 days", "2 day"
        "(^|[^\\d.,:/+x])(1 [a-z]+s|[2-9] (day|hour|minute|match|point|item|gem|level|friend))\\b");
    static const std::regex tags("<[^>]*>");
    // A space in place of each tag keeps the words on both sides apart. The language check below
    // gets the text with its tags, since the sheets are searched for the exact string.
    const auto text = TextOf(seen), words = std::regex_replace(text, tags, " ");
    const bool isEnglish = LocalizeSystem::CurrentLanguage == LanguageType::English;
    if (std::regex_search(words, odd) || (isEnglish && std::regex_search(words, wrongNumber)))
        report_("odd text", name);
    static const std::regex ownWords("Language|Rows/Speed");  // their names in themselves; for developers
    if (!std::regex_search(name, ownWords) && languages_.IsForeign(text))
        report_("is in another language", name);
}

/// Something small that hides some of the letters, but not all, on the same screen.
void Texts::CheckCover(const Seen& text, const std::string& name, const Rect& letters,
                       std::span<const Seen> above) {
    const auto screenOf = [](const Seen& seen) { return seen.graphic->object->GetAbove<GamePopup>(); };
    for (const auto& seen : above) {
        const auto shape = seen.graphic.As<Shape>();
        // On a screen of 1920 by 1080 small means below 207,360 square pixels. Larger shapes are
        // taken for panels that may lie over a text.
        const bool isSmall = Area(seen.whole) < Screen::width * Screen::height / 10;
        const auto both = Common(seen.visible, letters);
        if (shape && isSmall && shape->lean == 0 && IsSolid(seen) && both.width > 8 && both.height > 8 &&
            screenOf(seen) == screenOf(text))
            report_("is partly covered", Join(name, " by ", shape->object->Path()));
    }
}
