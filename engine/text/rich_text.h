#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/math.h"

/// How a stretch of a text differs from the rest of it.
struct TextStyle {
    float size = 0;  // in units; 0: that of the text
    float scale = 1;
    std::optional<Color> color;
    float alpha = 1;
    float rise = 0;  // above the line, a part of the size
    bool isBold = false;
    bool isUnderlined = false;
    bool isStruck = false;
    std::string link;
    std::string picture;  // the address of a picture that stands in for its one letter
    bool hasInk = true;   // off for pictures with colours of their own
    bool operator==(const TextStyle&) const = default;
};

/// A text whose tags have become styles:
///     <b>  <u>  <s>  <sup>  <sub>  <size=66%>  <size=30>  <color=#37FF58>  <color=white>  <alpha=#80>
///     <link="terms">  <sprite="sprite_assets" name="gold">  <sprite="chat" index=3 color=#FE1C1C>  <br>
/// Each but the last two has an end like </size>. What is no known tag is text.
class RichText {
public:
    struct Stretch {
        std::size_t end;
        TextStyle style;
    };

    RichText() = default;  // to be replaced
    explicit RichText(std::string_view text, bool hasTags = true);

    std::string letters;
    std::vector<Stretch> stretches;  // cover all letters; at least one
};

/// What a player wrote, for a text with tags: his own tags are shown as they stand.
std::string EscapeTags(std::string_view text);
