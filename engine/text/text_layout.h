#pragma once

#include "engine/text/font.h"
#include "engine/text/rich_text.h"

struct TextFormat {
    const Font* font;
    float size = 32;
    float lineHeight = 1.35f;  // a part of the size
    float spacing = 0;         // between letters
    float width = 0;           // the room for a line; 0: endless
    bool breaksLines = true;
    bool keepsPhrases = false;  // lines end at blanks, which Thai has only between phrases
    int maxLines = 0;           // 0: all
    bool endsInDots = false;    // when there is more than fits
};

/// Where the letters of a text stand, in lines from above to below. The text begins at 0 0; y points up.
class TextLayout {
public:
    struct Glyph {
        const FontFile* file;  // none for a picture, whose lower left corner this is
        std::uint32_t index;
        std::uint32_t letter;   // where it stands in the text
        std::uint32_t stretch;  // whose style it has
        float x, y;
        float advance;
        float size;
    };
    struct Line {
        std::size_t begin, end;  // of its glyphs
        float width;             // without blanks at its end
        float top, height;
        float baseline;
    };

    TextLayout() = default;
    TextLayout(const RichText& text, const TextFormat& format);

    /// Whether no line ends between two words without a blank.
    bool HasWholePhrases(const RichText& text) const;

    std::vector<Glyph> glyphs;
    std::vector<Line> lines;
    float width = 0, height = 0;

private:
    void AddParagraph(const RichText& text, std::size_t begin, std::size_t end);
    void BreakIntoLines(const RichText& text, std::size_t begin, std::size_t end, std::size_t firstGlyph);
    void AddLine(const RichText& text, std::size_t begin, std::size_t end);
    void Shorten(Line& line);
    std::size_t GlyphAt(std::size_t letter, std::size_t from) const;
    float WidthOf(const RichText& text, std::size_t begin, std::size_t end) const;

    TextFormat format_;
};
