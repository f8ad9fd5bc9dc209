#pragma once

#include <algorithm>
#include <string>
#include <string_view>

/// The caret in a text and what a keyboard does with it. Places are counted in bytes and never lie inside a
/// letter.
class TextEditor {
public:
    enum class Way { Back, On };

    explicit TextEditor(std::string& text) : text_(text) {}

    std::size_t Caret() const { return std::min(caret_, text_.size()); }
    std::size_t Begin() const { return std::min({caret_, other_, text_.size()}); }  // of the selection
    std::size_t End() const { return std::min(std::max(caret_, other_), text_.size()); }
    std::string Selected() const { return text_.substr(Begin(), End() - Begin()); }

    void SelectAll();
    /// Replaces what is selected.
    void Insert(std::string_view text);
    /// Takes away what is selected, else the letter beside the caret.
    void Erase(Way way);
    void Move(Way way, bool selects);
    void MoveTo(std::size_t place, bool selects);

private:
    std::size_t Next(std::size_t place, Way way) const;
    bool IsMark(std::size_t place) const;

    std::string& text_;
    std::size_t caret_ = 0;
    std::size_t other_ = 0;  // where the selection began
};

/// The letters of a text; marks count as letters.
int CountLetters(std::string_view text);
bool IsInsideLetter(std::string_view text, std::size_t place);
