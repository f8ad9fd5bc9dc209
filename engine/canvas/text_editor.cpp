/*
 * Edits a borrowed UTF-8 string through two byte places, caret_ and other_; what lies between them
 * is selected, and nothing is when they meet. Only Insert changes the text: Erase selects the
 * neighbouring letter if need be and then inserts nothing.
 */
#include "engine/canvas/text_editor.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

void TextEditor::SelectAll() {
    other_ = 0;
    caret_ = text_.size();
}

void TextEditor::Insert(std::string_view text) {
    const auto begin = Begin();
    text_.replace(begin, End() - begin, text);
    caret_ = other_ = begin + text.size();
}

void TextEditor::Erase(Way way) {
    // Caret() brings the place back into the text, which its owner may have shortened meanwhile.
    if (Begin() == End()) other_ = Next(caret_ = Caret(), way);
    Insert("");
}

void TextEditor::Move(Way way, bool selects) {
    if (!selects && Begin() != End()) return MoveTo(way == Way::Back ? Begin() : End(), false);
    auto place = Caret();
    // For "e" with a combining accent, 3 bytes, a step on from 0 reaches the mark at 1 and goes on
    // to 3. Erase calls Next itself, so it can take the accent alone.
    do {
        place = Next(place, way);
    } while (IsMark(place));  // marks above and below belong to their letter
    MoveTo(place, selects);
}

void TextEditor::MoveTo(std::size_t place, bool selects) {
    caret_ = std::min(place, text_.size());
    if (!selects) other_ = caret_;
}

std::size_t TextEditor::Next(std::size_t place, Way way) const {
    const auto end = way == Way::On ? text_.size() : 0;
    if (place == end) return end;
    do {
        way == Way::On ? ++place : --place;
    } while (IsInsideLetter(text_, place));
    return place;
}

bool TextEditor::IsMark(std::size_t place) const {
    if (place == 0 || place >= text_.size()) return false;
    UChar32 letter;
    U8_GET(reinterpret_cast<const std::uint8_t*>(text_.data()), 0, place, std::ssize(text_), letter);
    return u_charType(letter) == U_NON_SPACING_MARK;
}

int CountLetters(std::string_view text) {
    return static_cast<int>(std::ranges::count_if(text, [](char byte) { return !U8_IS_TRAIL(byte); }));
}

bool IsInsideLetter(std::string_view text, std::size_t place) {
    return place < text.size() && U8_IS_TRAIL(text[place]);
}
