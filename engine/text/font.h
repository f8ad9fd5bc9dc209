#pragma once

#include <unordered_map>

#include "engine/text/font_file.h"

/// A typeface: a chain of files, of which the first one that has a letter draws it.
class Font {
public:
    /// The font that content/fonts/<name>.font describes. What is missing or broken is logged once.
    static const Font& Named(const std::string& name);

    /// The glyphs of a text without line ends; valid until the next call.
    const std::vector<ShapedGlyph>& Shape(std::string_view text) const;

    // Parts of the size.
    float Ascent() const { return files_.empty() ? 1 : files_.front()->ascent; }
    float Descent() const { return files_.empty() ? 0 : files_.front()->descent; }

    /// The font for <b>.
    const Font& Bold() const { return bold_.empty() ? *this : Named(bold_); }

private:
    explicit Font(const std::string& address);
    const FontFile* FileFor(char32_t letter, const FontFile* current) const;

    std::vector<std::unique_ptr<FontFile>> files_;
    std::string bold_;

    // What is shown is shaped once. When the newer half is full, the older one is dropped.
    struct Hash {
        using is_transparent = void;
        std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };
    using Shaped = std::unordered_map<std::string, std::vector<ShapedGlyph>, Hash, std::equal_to<>>;
    mutable Shaped newer_, older_;
};
