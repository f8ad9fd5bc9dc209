/*
 * Checks how text with tags becomes letters with styles, how these break into lines, and how
 * glyphs are drawn into an atlas. The checks of line breaks go through Lines, which lays a text
 * out and returns its lines as strings, and WidthOf, which measures a text without a limit. Room
 * is mostly given as the width of a sample text, so the expected breaks need no measures of the
 * font.
 */
#include "engine/text/text_layout.h"

#include <gtest/gtest.h>

#include "engine/log/log.h"
#include "engine/text/glyph_atlas.h"

namespace {

struct TextLayoutTest : testing::Test {
    // A test here also fails when something was logged as an error on the way.
    ~TextLayoutTest() override { EXPECT_EQ(TakeLoggedErrors(), ""); }

    // The lines as they are read, without blanks at their ends.
    static std::vector<std::string> Lines(std::string_view text, TextFormat format) {
        format.font = &Font::Named("Text");
        const RichText rich(text);
        const TextLayout layout(rich, format);
        std::vector<std::string> lines;
        for (const auto& line : layout.lines) {
            // Lines count in glyphs, but the text is cut by letters; the index past the last glyph
            // stands for the end of the text.
            const auto letterOf = [&](std::size_t glyph) {
                return glyph < layout.glyphs.size() ? layout.glyphs[glyph].letter : rich.letters.size();
            };
            const auto begin = letterOf(line.begin);
            lines.push_back(rich.letters.substr(begin, letterOf(line.end) - begin));
            while (lines.back().ends_with(' ') || lines.back().ends_with('\n')) lines.back().pop_back();
            EXPECT_TRUE(format.width == 0 || line.width <= format.width + 0.1f) << lines.back();
        }
        return lines;
    }

    static float WidthOf(std::string_view text) {
        return TextLayout(RichText(text), {.font = &Font::Named("Text")}).width;
    }
};

using Texts = std::vector<std::string>;

TEST_F(TextLayoutTest, TakesTagsAndShowsWhatIsNone) {
    // A tag that is unknown, unfinished or has a value that makes no sense stays in the text as
    // typed.
    const struct {
        std::string_view text, letters;
    } cases[] = {
        {"<color=#37FF58>Lv <b>7</b></color>", "Lv 7"},
        {"a</size>b</b>", "ab"},  // ends without a beginning
        {"<size= 30>x<sup>2</sup><br>y", "x2\ny"},
        {"1 < 2 <3 <unknown> <color=mauve> <size=0> <", "1 < 2 <3 <unknown> <color=mauve> <size=0> <"},
        {"<color=red", "<color=red"},
        {"e\u0323\u0302", "\u1ec7"},  // typed as letter and accents
    };
    for (const auto& [text, letters] : cases) EXPECT_EQ(RichText(text).letters, letters);

    const std::string typed = "<b><<color=red>";
    // Without escaping, the typed tags would vanish from the letters.
    EXPECT_EQ(RichText("Kick out <color=red>" + EscapeTags(typed) + "</color>?").letters,
              "Kick out " + typed + "?");
    EXPECT_EQ(RichText(typed, false).letters, typed);
    EXPECT_FLOAT_EQ(WidthOf("a\tb"), WidthOf("a    b"));
}

TEST_F(TextLayoutTest, NestsStyles) {
    const RichText text("<size=50%><color=red>a<size=50%>b</size>c</color></size>d");
    // The stretches are a, b, c and d: b is half of a half, hence 0.25, and keeps the outer
    // colour; c falls back to the style of a.
    ASSERT_EQ(text.stretches.size(), 4u);
    EXPECT_EQ(text.stretches[1].style.scale, 0.25f);
    EXPECT_EQ(text.stretches[1].style.color, (Color{1, 0, 0}));
    EXPECT_EQ(text.stretches[2].style, text.stretches[0].style);
    EXPECT_EQ(text.stretches[3].style, TextStyle());
}

TEST_F(TextLayoutTest, BreaksLinesBetweenWords) {
    // Thai has no blanks between its words.
    EXPECT_EQ(Lines("ของขวัญทุกวัน", {.width = WidthOf("ของขวัญทุก")}), (Texts{"ของขวัญทุก", "วัน"}));
    // With a little less room the whole word moves down instead of being cut.
    EXPECT_EQ(Lines("ของขวัญทุกวัน", {.width = WidthOf("ของขวัญทุ")}), (Texts{"ของขวัญ", "ทุกวัน"}));

    const float room = WidthOf("Nhiệm vụ");
    EXPECT_EQ(Lines("Nhiệm vụ mới", {.width = room}), (Texts{"Nhiệm vụ", "mới"}));
    EXPECT_EQ(Lines("Nhiệm vụ mới", {.width = room, .breaksLines = false, .endsInDots = true}).size(), 1u);
    EXPECT_EQ(Lines("One\n\nThree", {}), (Texts{"One", "", "Three"}));
    // A word that is wider than the line.
    EXPECT_EQ(Lines("a WWWWW", {.width = WidthOf("WW")}), (Texts{"a", "WW", "WW", "W"}));
    // Even where no letter fits, each line takes one; otherwise the layout would get no further.
    EXPECT_EQ(TextLayout(RichText("WW"), {.font = &Font::Named("Text"), .width = 1}).lines.size(), 2u);
}

TEST_F(TextLayoutTest, CutsWithDots) {
    const RichText text("one two three four five");
    const TextFormat format{.font = &Font::Named("Text"), .width = WidthOf("one two."), .maxLines = 2};
    auto cut = format;
    cut.endsInDots = true;
    const TextLayout plain(text, format), dotted(text, cut);
    EXPECT_EQ(plain.lines.size(), 2u);
    EXPECT_EQ(dotted.lines.size(), 2u);
    // The dots are the font's own single glyph, and the width they take counts as well.
    EXPECT_EQ(dotted.glyphs.back().index, Font::Named("Text").Shape("…").front().index);
    EXPECT_LE(dotted.width, format.width);
}

TEST_F(TextLayoutTest, HasAllLettersOfTheGame) {
    for (const auto* name : {"Text", "Title"}) {
        for (const auto* text : {"Đường sao ẵỡựỹ 128,450 +7 – “ok”…", "ร้านค้า กระเป๋า ตัวละคร ๑๒๓ ฿",
                                 "你好，我们一起玩吧！", "مرحبا", "שלום"}) {
            for (const auto& glyph : Font::Named(name).Shape(text)) {
                // Fonts keep glyph 0 for letters they do not have.
                EXPECT_NE(glyph.index, 0u)
                    << name << " lacks the letter at " << glyph.letter << " of " << text;
            }
        }
    }
}

TEST_F(TextLayoutTest, CanKeepPhrasesTogether) {
    const std::string first = "ตัวละครของคุณปลอดภัย", second = "ทุกอย่างถูกบันทึกไว้ในบัญชีนี้แล้ว";
    // The room is enough for the second phrase alone; without keepsPhrases the first line does not
    // end where the first phrase does.
    TextFormat format{.width = WidthOf(second) * 1.05f};
    EXPECT_NE(Lines(first + " " + second, format).front(), first);
    format.keepsPhrases = true;
    EXPECT_EQ(Lines(first + " " + second, format), (Texts{first, second}));
}

TEST_F(TextLayoutTest, BeginsTheAtlasAnewWhenItIsFull) {
    GlyphAtlas atlas;
    const auto glyph = Font::Named("Title").Shape("R").front();
    // Another size is another picture, so growing by a quarter pixel fills the atlas until it
    // starts over and Edition changes.
    for (float pixels = 100; atlas.Edition() == 0; pixels += 0.25f) {
        atlas.Find(*glyph.file, glyph.index, pixels, 0, 8);
        ASSERT_LT(pixels, 1000);
    }
    const auto place = atlas.Find(*glyph.file, glyph.index, 50, 1, 0);
    const auto picture = glyph.file->Draw(glyph.index, 50, 0.25f, 0);
    ASSERT_EQ(place.width, picture.width);
    for (int row = 0; row < place.height; ++row) {
        // Compared row by row, since the picture is only a part of each row of the atlas.
        const auto* drawn = atlas.Row(place.y + row) + place.x;
        ASSERT_TRUE(std::equal(drawn, drawn + place.width, &picture.pixels[row * picture.width]));
    }
}

}  // namespace
