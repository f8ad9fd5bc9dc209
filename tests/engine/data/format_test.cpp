/*
 * Checks that Format fills numbered places in any order and as often as they occur, and copies a
 * place unchanged if its number is missing, malformed, too large or without a value.
 */
#include "engine/data/format.h"

#include <gtest/gtest.h>

TEST(FormatTest, LeavesPlacesThatHaveNoValue) {
    struct Case {
        std::string text, expected;
    };
    for (const auto& [text, expected] : {
             Case{"{0} of {1}", "Ann of -5"},
             Case{"{1}{0}{1}", "-5Ann-5"},
             Case{"{2} {-1} {} {a} {0", "{2} {-1} {} {a} {0"},
             Case{"{99999999999999999999}", "{99999999999999999999}"},
             Case{"{{0}}", "{Ann}"},
             Case{"", ""},
         }) {
        EXPECT_EQ(Format(text, "Ann", -5), expected);
    }
    EXPECT_EQ(Format("{0}|", std::string()), "|");
}
