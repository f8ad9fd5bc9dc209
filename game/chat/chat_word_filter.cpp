/*
 * Replaces the banned words of a table that is read at the first call and then kept; upper and
 * lower case count as different.
 */
#include "game/chat/chat_word_filter.h"

#include <boost/algorithm/string/replace.hpp>

#include "engine/data/record.h"
#include "engine/data/table.h"

struct BannedWord {
    std::string Language;
    std::string Word;
};
RECORD(BannedWord, Language, Word)

std::string ChatWordFilter::Filter(std::string text) {
    static const auto bannedWords = ReadTable<BannedWord>("tables/banned_words.csv");
    for (const auto& banned : bannedWords) boost::replace_all(text, banned->Word, "***");
    return text;
}
