/*
 * Finds the address of a picture by its name or number in a sheet, which is read at first use and
 * then kept in memory. A failure is logged rather than thrown.
 */
#include "engine/text/inline_pictures.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <vector>

#include "engine/data/content_file.h"
#include "engine/data/text.h"
#include "engine/data/value_text.h"
#include "engine/log/log.h"

namespace {

struct Entry {
    std::string name, address;
};

std::vector<Entry> ReadSheet(const std::string& address) {
    std::vector<Entry> entries;
    try {
        for (const auto& line : TextFile(address).lines) {
            const auto [name, value] = SplitField(line.text);
            auto& entry = entries.emplace_back(Entry{std::string(name), {}});
            FromText(value, TypeOf<std::string>(), &entry.address, nullptr);
        }
    } catch (...) {
        LogException(address);
    }
    return entries;
}

// A sheet that could not be read is kept as well, so its error is logged once and the file is not
// tried again.
const std::vector<Entry>& PicturesOf(const std::string& sheet) {
    static std::map<std::string, std::vector<Entry>> sheets;
    auto known = sheets.find(sheet);
    if (known == sheets.end()) known = sheets.emplace(sheet, ReadSheet("fonts/" + sheet + ".pictures")).first;
    return known->second;
}

}  // namespace

int CountInlinePictures(const std::string& sheet) { return static_cast<int>(PicturesOf(sheet).size()); }

std::string InlinePicture(const std::string& sheet, std::string_view nameOrNumber) {
    const auto& entries = PicturesOf(sheet);
    // This start value means "not found". It stays when the text is empty or the number too large,
    // since from_chars then leaves it alone. "3" picks the fourth entry, while "3d" is looked up
    // as a name.
    std::size_t number = entries.size();
    const auto end = nameOrNumber.data() + nameOrNumber.size();
    if (std::from_chars(nameOrNumber.data(), end, number).ptr != end) {
        number = std::ranges::find(entries, nameOrNumber, &Entry::name) - entries.begin();
    }
    if (number < entries.size()) return entries[number].address;
    LogError(Join("fonts/", sheet, ".pictures has no '", nameOrNumber, "'"));
    return {};
}
