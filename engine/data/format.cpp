#include "engine/data/format.h"

void FormatInto(std::string& out, std::string_view text, const FormatValue* values, std::size_t count) {
    out.clear();
    while (!text.empty()) {
        const auto place = std::min(text.size(), text.find('{'));
        out += text.substr(0, place);
        text.remove_prefix(place);
        if (text.empty()) break;

        std::size_t index = 0;
        const auto end = text.data() + text.size();
        const auto read = std::from_chars(text.data() + 1, end, index);
        const bool isPlace = read.ec == std::errc() && read.ptr != end && *read.ptr == '}' && index < count;
        out += isPlace ? values[index].Text() : text.substr(0, 1);
        text.remove_prefix(isPlace ? read.ptr + 1 - text.data() : 1);
    }
}
