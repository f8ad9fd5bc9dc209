#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class FontFile;

/// A letter, or several that were joined, as a font draws them. Lengths are parts of the size of the text.
struct ShapedGlyph {
    const FontFile* file;
    std::uint32_t index;   // in the file
    std::uint32_t letter;  // where its first letter stands in the text
    float x, y;            // away from the pen; y points up
    float advance;         // of the pen
};

/// How much of each pixel a glyph covers, from above to below.
struct GlyphPicture {
    int width = 0, height = 0;
    int left = 0, top = 0;  // of its first pixel, from the pen; y points up
    std::vector<std::uint8_t> pixels;
};

/// One file of a font.
class FontFile {
public:
    /// Throws when it is no font.
    explicit FontFile(std::string bytes);
    ~FontFile();

    bool Has(char32_t letter) const;

    /// Adds the glyphs for a part of a text.
    void Shape(std::string_view text, std::size_t begin, std::size_t end,
               std::vector<ShapedGlyph>& glyphs) const;

    /// The pen may stand between two pixels. An outline is that many pixels wide; it fills the letter too.
    GlyphPicture Draw(std::uint32_t glyph, float pixels, float penX, float outline) const;

    float ascent, descent;  // parts of the size
    const int number;       // no other file has it

private:
    struct Handles;
    const std::string bytes_;
    const std::unique_ptr<Handles> handles_;
};
