/*
 * Orders UTF-8 texts by the root collation of ICU, which belongs to no single language.
 */
#include "engine/text/compare_texts.h"

#include <unicode/coll.h>

#include <memory>

int CompareTexts(std::string_view one, std::string_view other) {
    static const std::unique_ptr<icu::Collator> order = [] {
        auto error = U_ZERO_ERROR;
        return std::unique_ptr<icu::Collator>(icu::Collator::createInstance(icu::Locale::getRoot(), error));
    }();
    const auto read = [](std::string_view text) {
        return icu::StringPiece(text.data(), static_cast<int>(text.size()));
    };
    auto error = U_ZERO_ERROR;
    // If ICU could not make the collator, the order is that of the bytes.
    return order ? order->compareUTF8(read(one), read(other), error) : one.compare(other);
}
