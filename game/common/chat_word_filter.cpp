/*
 * Replaces banned words in a text, one table entry after the other, each working on what the
 * earlier ones left. The table is read on the first call and kept.
 */
#include "game/common/chat_word_filter.h"

#include "engine/data/record.h"
#include "engine/data/table.h"

struct BannedWord {
    std::string Language;
    std::string Word;  // "|ass|" only stands alone, "|shit" also begins longer words
};
RECORD(BannedWord, Language, Word)

/// Also a part of one, if it is not ASCII.
static bool IsLetter(char letter) {
    // isalnum is undefined for negative values, which a plain char may hold. Bytes from 0x80
    // belong to longer UTF-8 characters and count as letters, as digits do.
    const auto code = static_cast<unsigned char>(letter);
    return code >= 0x80 || std::isalnum(code);
}

std::string ChatWordFilter::Filter(std::string text) {
    constexpr std::string_view mask = "***";
    static const auto bannedWords = ReadTable<BannedWord>("tables/banned_words.csv");
    for (const auto& banned : bannedWords) {
        const std::string_view entry = banned->Word;
        const bool begins = entry.starts_with('|'), ends = entry.ends_with('|');
        const auto word = entry.substr(begins, entry.size() - begins - ends);
        for (std::size_t at = 0; (at = text.find(word, at)) != text.npos;) {
            const auto end = at + word.size();
            // With "|ass|", the text "class ass" becomes "class ***": the first find has an "l"
            // before it and stays, the second stands alone.
            const bool goesOn = (begins && at > 0 && IsLetter(text[at - 1])) ||
                                (ends && end < text.size() && IsLetter(text[end]));
            if (!goesOn) text.replace(at, word.size(), mask);
            // After a word that stays, the search moves by one byte, so an overlapping find is not
            // missed. After a replacement it jumps over the mask, which is not searched again for
            // this entry.
            at += goesOn ? 1 : mask.size();
        }
    }
    return text;
}
