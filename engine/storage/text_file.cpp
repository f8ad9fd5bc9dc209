/*
 * Converts between a map of texts and a JSON list of pairs of key and text.
 */
#include "engine/storage/text_file.h"

#include "engine/data/json.h"
#include "engine/data/record.h"
#include "engine/log/log.h"
#include "engine/storage/file.h"

struct StoredText {
    std::string key, text;
};
RECORD(StoredText, key, text)

TextMap ReadTexts(const std::string& path) {
    const auto content = ReadFile(path);
    // A missing file ends here, before the parser could fail and log it.
    if (content.empty()) return {};
    TextMap texts;
    try {
        std::vector<StoredText> stored;
        FromJson(content, stored);
        // When a key occurs twice, the last text wins.
        for (auto& [key, text] : stored) texts[key] = std::move(text);
    } catch (...) {
        LogException("reading " + path);
    }
    return texts;
}

void WriteTexts(const std::string& path, const TextMap& texts) {
    std::vector<StoredText> stored;
    for (const auto& [key, text] : texts) stored.push_back({key, text});
    // Without a name for it, the former content is not kept.
    ReplaceFile(path, ToJson(stored));
}
