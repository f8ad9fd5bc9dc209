/*
 * Turns text with tags into plain letters and a list of stretches, each with one style. The
 * constructor composes accents, then walks the text once: plain parts are appended, and each tag
 * is split by Tag and tried as a break, a picture, an end or, through Apply, a new style. Before
 * the style changes, the letters so far are closed off as a stretch. Offsets count bytes in the
 * resulting letters, not in the text that was given.
 */
#include "engine/text/rich_text.h"

#include <unicode/normalizer2.h>

#include <algorithm>
#include <charconv>
#include <map>

#include "engine/data/text.h"
#include "engine/text/inline_pictures.h"

namespace {

constexpr std::string_view pictureLetter = "\uFFFC";

// "size=66%" or "sprite="sheet" name="gold" color=#ffffff"
struct Tag {
    // Splits at blanks and equals signs; quotes keep blanks inside a value. The second example
    // above gives sprite with sheet, name with gold and color with #ffffff. The views point into
    // the given text, which must outlive the tag.
    explicit Tag(std::string_view text) {
        while (!text.empty()) {
            const auto sign = std::min(text.find_first_of("= "), text.size());
            auto& attribute = attributes.emplace_back(text.substr(0, sign), std::string_view());
            text.remove_prefix(sign);
            if (text.starts_with('=')) {
                text = Trim(text.substr(1));
                const bool isQuoted = text.starts_with('"');
                // A value whose quote is never closed runs to the end of the tag.
                const auto end = std::min(isQuoted ? text.find('"', 1) : text.find(' '), text.size());
                attribute.second = text.substr(isQuoted, end - isQuoted);
                text.remove_prefix(std::min(end + isQuoted, text.size()));
            }
            text = Trim(text);
        }
        // Name and Value read the first attribute, so there must be one even for an empty tag.
        if (attributes.empty()) attributes.emplace_back();
    }

    std::string_view Name() const { return attributes.front().first; }
    std::string_view Value() const { return attributes.front().second; }
    std::string_view Get(std::string_view name) const {
        const auto found = std::ranges::find(attributes, name, &Attribute::first);
        return found == attributes.end() ? std::string_view() : found->second;
    }

    using Attribute = std::pair<std::string_view, std::string_view>;
    std::vector<Attribute> attributes;
};

// What follows the number is ignored, so "66%" gives 66.
std::optional<float> ToNumber(std::string_view text) {
    float number;
    const auto result = FromChars(text.data(), text.data() + text.size(), number);
    return result.ec == std::errc() ? std::optional(number) : std::nullopt;
}

std::optional<float> ToLevel(std::string_view digits) {  // "ff" is 1
    int level;
    const auto end = digits.data() + digits.size();
    if (digits.size() != 2 || std::from_chars(digits.data(), end, level, 16).ptr != end) return {};
    return static_cast<float>(level) / 255;
}

std::optional<Color> ToColor(std::string_view text) {
    static const std::map<std::string_view, Color> names{
        {"white", {1, 1, 1}},      {"black", {0, 0, 0}},     {"red", {1, 0, 0}},
        {"green", {0, 0.5f, 0}},   {"blue", {0, 0, 1}},      {"grey", {.5, .5, .5}},
        {"yellow", {1, 0.92f, 0}}, {"orange", {1, 0.5f, 0}}, {"purple", {0.63f, 0.13f, 0.94f}}};
    if (const auto named = names.find(text); named != names.end()) return named->second;
    // Also keeps the substr calls below within the text. "#37FF58" gives 55, 255 and 88 of 255,
    // with an alpha of 1.
    if (text.size() != 7 && text.size() != 9) return {};
    const auto r = ToLevel(text.substr(1, 2)), g = ToLevel(text.substr(3, 2)), b = ToLevel(text.substr(5, 2));
    const auto a = text.size() == 9 ? ToLevel(text.substr(7)) : 1;
    if (text.front() != '#' || !r || !g || !b || !a) return {};
    return Color{*r, *g, *b, *a};
}

// False when there is no such tag.
bool Apply(const Tag& tag, TextStyle& style) {
    const auto name = tag.Name(), value = tag.Value();
    if (name == "b") {
        style.isBold = true;
    } else if (name == "u") {
        style.isUnderlined = true;
    } else if (name == "s") {
        style.isStruck = true;
    } else if (name == "sup" || name == "sub") {
        style.scale *= 0.6f;
        // The rise replaces an outer one while the scale multiplies: sup inside sup is drawn at
        // 0.36 of the size but no higher.
        style.rise = name == "sup" ? 0.45f : -0.2f;
    } else if (name == "link") {
        style.link = value;
    } else if (name == "color") {
        const auto color = ToColor(value);
        if (!color) return false;
        style.color = color;
    } else if (name == "alpha") {
        const auto level = value.starts_with('#') ? ToLevel(value.substr(1)) : ToNumber(value);
        if (!level) return false;
        style.alpha = *level;
    } else if (name == "size") {
        const auto number = ToNumber(value);
        if (!number || *number <= 0) return false;
        if (value.ends_with('%')) {
            // Percentages build on each other, so 50% inside 50% gives a quarter. A plain number
            // starts over and drops the outer scale.
            style.scale *= *number / 100;
        } else {
            style.size = *number;
            style.scale = 1;
        }
    } else {
        return false;
    }
    return true;
}

// Letters and their accents as one letter, since fonts draw these best. Empty when the text is so already.
std::string Composed(std::string_view text) {
    std::string composed;
    UErrorCode status = U_ZERO_ERROR;
    const auto* normalizer = icu::Normalizer2::getNFCInstance(status);
    const icu::StringPiece piece(text.data(), static_cast<std::int32_t>(text.size()));
    if (normalizer->isNormalizedUTF8(piece, status)) return composed;
    icu::StringByteSink<std::string> sink(&composed);
    normalizer->normalizeUTF8(0, piece, sink, nullptr, status);
    return composed;
}

constexpr std::string_view ends[] = {"b", "u", "s", "sup", "sub", "link", "color", "alpha", "size"};

}  // namespace

RichText::RichText(std::string_view text, bool hasTags) {
    const auto composed = Composed(text);
    // The names in the list of open tags point into this string, so it has to live as long as the
    // constructor runs.
    if (!composed.empty()) text = composed;
    struct Open {
        std::string_view name;
        TextStyle before;
    };
    std::vector<Open> open;
    TextStyle style;
    // Must run before the style changes, because it gives the current style to all letters since
    // the last stretch. Without new letters it adds nothing, so "<b></b>" leaves no empty stretch.
    const auto closeStretch = [&] {
        const auto begin = stretches.empty() ? 0 : stretches.back().end;
        if (letters.size() > begin) stretches.push_back({letters.size(), style});
    };

    while (!text.empty()) {
        const auto sign = std::min(hasTags ? text.find('<') : text.size(), text.size());
        letters += text.substr(0, sign);
        text.remove_prefix(sign);
        if (text.empty()) break;

        if (text.starts_with("<<")) {
            letters += '<';
            text.remove_prefix(2);
            continue;
        }
        const auto end = text.find('>');
        // Without a closing sign the tag is empty and matches nothing, so the "<" below is kept as
        // text.
        const Tag tag(end == text.npos ? std::string_view() : text.substr(1, end - 1));
        bool isKnown = true;
        if (tag.Name() == "br") {
            letters += '\n';
        } else if (tag.Name() == "sprite") {
            const auto picture = tag.Get("name").empty() ? tag.Get("index") : tag.Get("name");
            closeStretch();
            auto pictureStyle = style;
            pictureStyle.picture = InlinePicture(std::string(tag.Value()), picture);
            // Pictures from a glyphs folder take the colour of the text like letters do. Others
            // lose it and keep their own colours unless the tag names one.
            pictureStyle.hasInk = pictureStyle.picture.find("/glyphs/") != std::string::npos;
            if (const auto color = ToColor(tag.Get("color"))) {
                pictureStyle.color = color;
            } else if (!pictureStyle.hasInk) {
                pictureStyle.color.reset();
            }
            letters += pictureLetter;
            // The picture gets a stretch of its own, since the layout replaces a whole stretch by
            // one picture.
            stretches.push_back({letters.size(), std::move(pictureStyle)});
        } else if (tag.Name().starts_with('/') && std::ranges::count(ends, tag.Name().substr(1))) {
            // An end without a beginning is left out.
            const auto begun =
                std::ranges::find(open.rbegin(), open.rend(), tag.Name().substr(1), &Open::name);
            if (begun != open.rend()) {
                closeStretch();
                // Ends the innermost tag of this name and all tags opened inside it. In
                // "<b><u>x</b>y</u>" the y is plain, and the last end finds nothing open and
                // vanishes.
                style = begun->before;
                open.erase(std::prev(begun.base()), open.end());
            }
        } else if (auto next = style; Apply(tag, next)) {
            closeStretch();
            open.push_back({tag.Name(), std::exchange(style, std::move(next))});
        } else {
            isKnown = false;
        }
        if (isKnown) {
            text.remove_prefix(end + 1);
        } else {
            // Only the sign itself is taken as text and reading goes on right behind it, so in "<x
            // <b>" the bold tag still counts.
            letters += '<';
            text.remove_prefix(1);
        }
    }
    closeStretch();
    if (stretches.empty()) stretches.push_back({0, style});
}

// The constructor reads a doubled sign as one plain "<", so "a<b" becomes "a<<b" here and is shown
// as "a<b".
std::string EscapeTags(std::string_view text) {
    std::string escaped;
    for (const char letter : text) escaped.append(letter == '<' ? 2 : 1, letter);
    return escaped;
}
