/*
 * Builds a map, once in the constructor, from each text in three tab-separated sheets to the
 * languages that show it. IsForeign looks a text up there, and judges one that the sheets lack by
 * its bytes.
 */
#include "tools/neat/languages.h"

#include <regex>

#include "engine/data/text.h"
#include "engine/storage/file.h"
#include "game/core/localize_system.h"

Languages::Languages() {
    for (const auto* sheet : {"start", "interface", "items"}) {
        const auto text = ReadFile(std::string("content/Localized/") + sheet + ".txt");
        for (const auto line : Parts(text, '\n')) {
            const auto cells = Split(line, '\t');
            for (int i = 0; i < 4 && cells.size() > 2; ++i) {
                const auto at = static_cast<std::size_t>(i) + 2;
                const auto own = at < cells.size() ? Trim(cells[at]) : "";
                // Cells 2 to 5 of a row serve languages 0 to 3. A language whose cell is empty or
                // absent shows cell 2, so that text then belongs to it as well.
                texts_[std::string(own.empty() ? Trim(cells[2]) : own)].insert(static_cast<LanguageType>(i));
            }
        }
    }
}

bool Languages::IsForeign(const std::string& text) const {
    static const std::regex thai("\xE0[\xB8\xB9]"),
        vietnamese("\xE1[\xBA\xBB]|\xC4[\x83\x91]|\xC6[\xA1\xB0]");
    const auto language = LocalizeSystem::CurrentLanguage;
    // For a known text the sheets alone decide, whatever letters it has.
    if (const auto known = texts_.find(text); known != texts_.end()) return !known->second.contains(language);
    return (language != LanguageType::Thailand && std::regex_search(text, thai)) ||
           (language != LanguageType::Vietnamese && std::regex_search(text, vietnamese));
}
