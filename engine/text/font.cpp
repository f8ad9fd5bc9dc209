/*
 * Splits a text into runs that one font file each can draw, and remembers the shaped glyphs. Named
 * loads a font once, from its description. Shape looks into its two caches, then asks FileFor
 * about each letter and hands every run to its file. Letters that a font lacks are sought in the
 * font "Rare", which is loaded when the first one comes. The caches change without a lock, so two
 * threads must not shape with one font at once.
 */
#include "engine/text/font.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <filesystem>
#include <fstream>
#include <map>

#include "engine/data/content_file.h"
#include "engine/data/record.h"
#include "engine/data/text.h"
#include "engine/data/value_text.h"
#include "engine/log/log.h"

struct FontDescription {
    std::vector<std::string> files;
    std::string bold;
};
RECORD(FontDescription, files, bold)

namespace {

// Files of the system have a path of their own.
std::string PathOf(const std::string& address) {
    return address.starts_with('/') ? address : ContentPath(address);
}

std::string ReadAll(const std::string& path) {
    std::string bytes(std::filesystem::file_size(path), '\0');
    std::ifstream(path, std::ios::binary).read(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    return bytes;
}

// Blanks and marks are drawn by the file that draws what stands before them.
bool FollowsOthers(char32_t letter) {
    // The masks stand for nonspacing marks and for format characters such as the zero-width
    // joiner.
    return letter == ' ' || U_GET_GC_MASK(static_cast<UChar32>(letter)) & (U_GC_MN_MASK | U_GC_CF_MASK);
}

}  // namespace

const Font& Font::Named(const std::string& name) {
    static std::map<std::string, std::unique_ptr<Font>> fonts;
    // A map does not move its entries, so the fonts handed out stay where they are. One without
    // usable files is kept too, and not tried again.
    auto& font = fonts[name];
    if (!font) font.reset(new Font("fonts/" + name + ".font"));
    return *font;
}

Font::Font(const std::string& address) {
    FontDescription description;
    try {
        for (const auto& line : TextFile(address).lines) {
            const auto [name, value] = SplitField(line.text);
            FieldFromText(name, value, MembersOf<FontDescription>(), &description, nullptr);
        }
    } catch (...) {
        LogException(address);
    }
    bold_ = description.bold;
    for (const auto& file : description.files) {
        // A file that this system lacks is passed over silently; one that is there but cannot be
        // used is logged.
        if (!std::filesystem::exists(PathOf(file))) continue;
        try {
            files_.push_back(std::make_unique<FontFile>(ReadAll(PathOf(file))));
        } catch (...) {
            LogException(file);
        }
    }
    if (files_.empty()) LogError(address + ": none of its files can be used, so its texts are not seen");
}

const std::vector<ShapedGlyph>& Font::Shape(std::string_view text) const {
    constexpr std::size_t half = 2000;
    if (const auto known = newer_.find(text); known != newer_.end()) return known->second;
    // At 2000 texts the newer half becomes the older one, and what that held is dropped.
    if (newer_.size() == half) older_ = std::exchange(newer_, {});
    // A text found in the older half moves to the newer one, so what is still shown survives the
    // next change.
    if (const auto known = older_.find(text); known != older_.end())
        return newer_.insert(older_.extract(known)).position->second;

    auto& glyphs = newer_[std::string(text)];
    const FontFile* current = nullptr;
    std::size_t begin = 0;
    const auto length = static_cast<std::int32_t>(text.size());
    for (std::int32_t next = 0; next < length;) {
        // The macro moves next past the letter, so its beginning is kept here. Broken bytes are
        // read as U+FFFD.
        const auto at = next;
        UChar32 letter;
        U8_NEXT_OR_FFFD(text.data(), next, length, letter);
        const auto* file = FileFor(letter, current);
        // Take "ab" and three Hebrew letters of 2 bytes each, in two files: the change comes at
        // byte 2, so bytes 0 to 2 go to the first file. The rest, 2 to 8, follows after the loop.
        if (file == current) continue;
        if (current) current->Shape(text, begin, at, glyphs);
        current = file;
        begin = at;
    }
    if (current) current->Shape(text, begin, text.size(), glyphs);
    return glyphs;
}

const FontFile* Font::FileFor(char32_t letter, const FontFile* current) const {
    // A space after a Hebrew word thus stays in its run, although an earlier file may have a space
    // too.
    if (current && FollowsOthers(letter) && current->Has(letter)) return current;
    for (const auto& file : files_) {
        if (file->Has(letter)) return file.get();
    }
    // Few players write or read other letters, and their files are large: they are read when the first comes.
    if (const auto& rare = Named("Rare"); this != &rare) return rare.FileFor(letter, current);
    // Only "Rare" itself gets here, which ends the recursion. Here current is still the file of
    // the font that asked, or null at the beginning of a text.
    return current ? current : files_.empty() ? nullptr : files_.front().get();  // shows an empty box
}
