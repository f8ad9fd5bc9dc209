/*
 * Places the glyphs of a styled text in lines. Each paragraph is first shaped stretch by stretch
 * along one endless line; if that is too wide, BreakIntoLines cuts it at the places ICU allows.
 * AddLine then moves the glyphs of each line to the left edge and down to its baseline, so a glyph
 * must pass through it exactly once. At the end lines beyond the limit are dropped and the total
 * size is summed up.
 */
#include "engine/text/text_layout.h"

#include <unicode/brkiter.h>

#include <algorithm>

namespace {

constexpr float pictureSize = 1.2f;  // parts of the size of the text
constexpr float pictureGap = 0.12f;
constexpr float tabWidth = 4;  // in blanks

// The places where a line may end, one after the other. Thai is broken between its words.
class Breaks {
public:
    // The iterator reads the text in place and gives byte offsets from its start. It is shared by
    // all objects of this class, so only one may be in use at a time.
    explicit Breaks(std::string_view text) {
        UErrorCode status = U_ZERO_ERROR;
        text_ = utext_openUTF8(nullptr, text.data(), static_cast<std::int64_t>(text.size()), &status);
        Iterator().setText(text_, status);
    }
    ~Breaks() { utext_close(text_); }

    std::int32_t Next() { return Iterator().next(); }

private:
    static icu::BreakIterator& Iterator() {
        static const std::unique_ptr<icu::BreakIterator> iterator = [] {
            UErrorCode status = U_ZERO_ERROR;
            return std::unique_ptr<icu::BreakIterator>(
                icu::BreakIterator::createLineInstance(icu::Locale::getRoot(), status));
        }();
        return *iterator;
    }

    UText* text_;
};

}  // namespace

TextLayout::TextLayout(const RichText& text, const TextFormat& format) : format_(format) {
    glyphs.reserve(text.letters.size());
    // The comparison includes the end, so an empty text has one line and a text that ends in a
    // line break has an empty last one.
    for (std::size_t begin = 0; begin <= text.letters.size();) {
        const auto end = std::min(text.letters.find('\n', begin), text.letters.size());
        AddParagraph(text, begin, end);
        begin = end + 1;
    }
    if (format.maxLines > 0 && lines.size() > static_cast<std::size_t>(format.maxLines)) {
        lines.resize(format.maxLines);
        if (format.endsInDots) Shorten(lines.back());
        glyphs.resize(lines.back().end);
    }
    for (const auto& line : lines) {
        width = std::max(width, line.width);
        height += line.height;
    }
}

void TextLayout::AddParagraph(const RichText& text, std::size_t begin, std::size_t end) {
    const auto firstGlyph = glyphs.size();
    float pen = 0;
    for (std::size_t i = 0, from = 0; i < text.stretches.size(); from = text.stretches[i++].end) {
        const auto& [stretchEnd, style] = text.stretches[i];
        // The part of the stretch inside this paragraph: with stretches ending at 5 and 12, a
        // paragraph from 3 to 8 gets 3 to 5 and 5 to 8.
        const auto first = std::max(from, begin), last = std::min(stretchEnd, end);
        if (first >= last) continue;
        const float size = (style.size > 0 ? style.size : format_.size) * style.scale;
        const auto stretch = static_cast<std::uint32_t>(i);
        if (!style.picture.empty()) {
            const float advance = size * pictureSize;
            // The missing file marks a picture. The gap moves only the pen and is no part of the
            // advance: at size 32 these are 3.84 and 38.4.
            glyphs.push_back({nullptr, 0, static_cast<std::uint32_t>(first), stretch, pen, 0, advance, size});
            pen += advance + size * pictureGap;
            continue;
        }
        const auto& font = style.isBold ? format_.font->Bold() : *format_.font;
        auto letters = text.letters.substr(first, last - first);
        // Each byte is replaced by one byte, so offsets still match the text. As signed values the
        // bytes of letters beyond ASCII would be negative and turn into blanks too.
        std::ranges::replace_if(
            letters, [](unsigned char letter) { return letter < ' '; }, ' ');  // no font has them
        for (const auto& shaped : font.Shape(letters)) {
            // Glyphs without an advance, such as accents set upon a letter, get no spacing.
            float advance = shaped.advance * size + (shaped.advance > 0 ? format_.spacing : 0);
            if (text.letters[first + shaped.letter] == '\t') advance *= tabWidth;
            glyphs.push_back({shaped.file, shaped.index, static_cast<std::uint32_t>(first + shaped.letter),
                              stretch, pen + shaped.x * size, (shaped.y + style.rise) * size, advance, size});
            pen += advance;
        }
    }
    if (format_.breaksLines && format_.width > 0 && pen > format_.width) {
        BreakIntoLines(text, begin, end, firstGlyph);
    } else {
        AddLine(text, firstGlyph, glyphs.size());
        if (format_.endsInDots && format_.width > 0 && lines.back().width > format_.width)
            Shorten(lines.back());
    }
}

void TextLayout::BreakIntoLines(const RichText& text, std::size_t begin, std::size_t end,
                                std::size_t lineBegin) {
    // The small surplus keeps rounding from breaking a line that fits exactly.
    const auto room = format_.width + 0.01f;
    Breaks breaks(std::string_view(text.letters).substr(begin, end - begin));
    auto fits = lineBegin;  // the line may end here
    for (auto place = breaks.Next(); place != icu::BreakIterator::DONE; place = breaks.Next()) {
        if (format_.keepsPhrases && begin + place < end && text.letters[begin + place - 1] != ' ') continue;
        const auto next = GlyphAt(begin + place, fits);
        // With room for 100 and words ending at 40, 90 and 130, the third is too wide, so the line
        // ends after the second. The remaining glyphs still have their places in the paragraph,
        // and only differences between them are measured.
        while (WidthOf(text, lineBegin, next) > room) {
            if (fits == lineBegin) {  // a word that is wider than the line
                // Takes at least one letter even if that alone is too wide, or the loop would
                // never move on. Searching for the next letter keeps all glyphs of one letter
                // together.
                do {
                    fits = GlyphAt(glyphs[fits].letter + 1, fits);
                } while (fits < next &&
                         WidthOf(text, lineBegin, GlyphAt(glyphs[fits].letter + 1, fits)) <= room);
                if (fits >= next) break;
            }
            AddLine(text, lineBegin, fits);
            lineBegin = fits;
        }
        fits = next;
    }
    AddLine(text, lineBegin, glyphs.size());
}

bool TextLayout::HasWholePhrases(const RichText& text) const {
    return std::ranges::all_of(lines, [&](const Line& line) {
        if (line.end == glyphs.size()) return true;
        // Looks at the byte before the first letter of the next line, which must be a blank or a
        // line break.
        const auto next = glyphs[line.end].letter;
        return next > 0 && (text.letters[next - 1] == ' ' || text.letters[next - 1] == '\n');
    });
}

// Searches forwards only, so the start must not lie behind the wanted glyph.
std::size_t TextLayout::GlyphAt(std::size_t letter, std::size_t from) const {
    while (from < glyphs.size() && glyphs[from].letter < letter) ++from;
    return from;
}

// Blanks at the end do not count.
float TextLayout::WidthOf(const RichText& text, std::size_t begin, std::size_t end) const {
    while (end > begin && text.letters[glyphs[end - 1].letter] == ' ') --end;
    if (begin == end) return 0;
    // The last advance includes spacing that nothing follows. Letters at 0 and 20 with an advance
    // of 22 and a spacing of 2 are 40 wide.
    return glyphs[end - 1].x + glyphs[end - 1].advance - glyphs[begin].x - format_.spacing;
}

void TextLayout::AddLine(const RichText& text, std::size_t begin, std::size_t end) {
    Line line{.begin = begin, .end = end, .width = WidthOf(text, begin, end)};
    float size = format_.size;
    // The largest glyph sets the height, but a line of small letters or none is still as high as
    // the format asks.
    for (auto i = begin; i < end; ++i) size = std::max(size, glyphs[i].size);
    const float ascent = format_.font->Ascent() * size, descent = format_.font->Descent() * size;
    line.top = lines.empty() ? 0 : lines.back().top - lines.back().height;
    line.height = format_.lineHeight * size;
    // Centres ascent and descent in the line. A height of 40 with 24 and 8 puts the baseline 28
    // below the top, which leaves 4 above and 4 below.
    line.baseline = line.top - (line.height + ascent - descent) / 2;

    const float left = begin < end ? glyphs[begin].x : 0;
    for (auto i = begin; i < end; ++i) {
        glyphs[i].x -= left;
        glyphs[i].y += line.baseline;
        if (!glyphs[i].file) glyphs[i].y -= 0.24f * glyphs[i].size;  // centered on the capitals
    }
    lines.push_back(line);
}

// Dots take the place of the last letters.
void TextLayout::Shorten(Line& line) {
    const auto& dots = format_.font->Shape("…");
    if (dots.empty() || line.begin == line.end) return;
    // The dots are appended to the end of all glyphs, so this must be the last line that is kept.
    glyphs.resize(line.end);
    auto last = glyphs[line.begin];
    last.size = format_.size;
    const float advance = dots.front().advance * last.size;
    const auto endOf = [](const Glyph& glyph) { return glyph.x + glyph.advance; };
    // With a width of 100 and dots of 20, letters go until the last one ends at 80 or before. One
    // glyph stays in any case, and all glyphs of a letter go together so that no accent is left
    // alone.
    while (glyphs.size() > line.begin + 1 && endOf(glyphs.back()) + advance > format_.width) {
        const auto letter = glyphs.back().letter;
        while (glyphs.size() > line.begin + 1 && glyphs.back().letter == letter) glyphs.pop_back();
    }
    const auto& before = glyphs.back();
    // The dots take the stretch of the letter before them, and so its style.
    glyphs.push_back({dots.front().file, dots.front().index, before.letter, before.stretch, endOf(before),
                      line.baseline, advance, last.size});
    line.end = glyphs.size();
    line.width = endOf(glyphs.back());
}
