#pragma once

#include <array>
#include <charconv>
#include <concepts>
#include <string>
#include <string_view>

/// A value as {0} and the like show it.
class FormatValue {
public:
    FormatValue(std::string_view text) : text_(text) {}
    FormatValue(const std::string& text) : text_(text) {}
    FormatValue(const char* text) : text_(text) {}
    FormatValue(std::integral auto number)
        : length_(std::to_chars(digits_, digits_ + sizeof digits_, number).ptr - digits_) {}

    std::string_view Text() const { return text_.data() ? text_ : std::string_view(digits_, length_); }

private:
    std::string_view text_;
    char digits_[24];
    std::size_t length_ = 0;
};

void FormatInto(std::string& out, std::string_view text, const FormatValue* values, std::size_t count);

/// Fills the places {0}, {1} and so on. A place that has no value stays as it stands, since texts come from
/// translators. The room of the result is used again.
template <class... Values>
void FormatInto(std::string& out, std::string_view text, const Values&... values) {
    const std::array<FormatValue, sizeof...(values)> all{FormatValue(values)...};
    FormatInto(out, text, all.data(), all.size());
}

template <class... Values>
std::string Format(std::string_view text, const Values&... values) {
    std::string out;
    FormatInto(out, text, values...);
    return out;
}
