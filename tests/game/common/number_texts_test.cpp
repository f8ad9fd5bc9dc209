/*
 * Checks how numbers, times, vectors and dates become text and are read back, also on a machine
 * with other separators. Texts() formats its cases anew at each call, so calling it again while an
 * OtherLocale exists repeats them under that locale. CommonUtils must give the same text in both,
 * whereas BigNumberFormatter follows the locale. Input that the vector and color readers cannot
 * use yields ones and a logged error, which the tests take from the log after each attempt.
 */
#include <gtest/gtest.h>

#include <limits>
#include <locale>

#include "engine/log/log.h"
#include "game/common/big_number_formatter.h"
#include "game/common/common_utils.h"

namespace {

constexpr float infinity = std::numeric_limits<float>::infinity();
constexpr float notANumber = std::numeric_limits<float>::quiet_NaN();

// A machine whose people write 1.234,5.
class OtherLocale {
public:
    // Setting the global locale returns the former one, which is kept for the destructor. The new
    // locale owns the Comma and deletes it.
    OtherLocale() : before_(std::locale::global(std::locale(std::locale::classic(), new Comma))) {}
    ~OtherLocale() { std::locale::global(before_); }

private:
    struct Comma : std::numpunct<char> {
        char do_decimal_point() const override { return ','; }
        char do_thousands_sep() const override { return '.'; }
        // The character with the value 3, not the digit: groups of three.
        std::string do_grouping() const override { return "\3"; }
    };
    const std::locale before_;
};

struct Case {
    std::string written, expected;
};

std::vector<Case> Texts() {
    // Above 90 days the text stops at "90d+". Otherwise the largest unit is followed by the next
    // one if that is not zero, and the rest is dropped: a day and 30 minutes give "1d". Texts
    // below a day begin with a space, which also separates them from the icon.
    const auto left = [](double seconds, bool icon = false) {
        return CommonUtils::FormatTimeLeft(TimeSpan::FromSeconds(seconds), icon);
    };
    constexpr double minute = 60, hour = 3600, day = 86400;
    const std::string clock = "<sprite=\"sprite_assets\" name=\"clock\">";
    // Some cases guard the rounding to two decimals. 1.005f is stored slightly below 1.005 and
    // must still give 1.01, 0.125 goes up to 0.13, and -0.001 loses its sign along with its
    // digits. Amounts are written out up to 9,999,999 and shortened from ten million on. A color
    // is written with an alpha of 1, whatever it holds.
    return {
        {CommonUtils::FormatNumber(1234567), "1,234,567"},
        {CommonUtils::FormatNumber(-1234), "-1,234"},
        {CommonUtils::FormatNumber(-123), "-123"},
        {CommonUtils::FormatNumber(0), "0"},
        {CommonUtils::FormatNumberLong(10'000'000'000), "10,000,000,000"},
        {CommonUtils::FormatAmount(9'999'999), "9,999,999"},
        {CommonUtils::FormatAmount(10'000'000), "10M"},
        {CommonUtils::FormatFloat(2.5f), "2.5"},
        {CommonUtils::FormatFloat(3), "3"},
        {CommonUtils::FormatFloat(1.256f), "1.26"},
        {CommonUtils::FormatFloat(1.005f), "1.01"},
        {CommonUtils::FormatFloat(-0.001f), "0"},
        {CommonUtils::FormatFloat(99.996f), "100"},
        {CommonUtils::FormatFloat(0.05f), "0.05"},
        {CommonUtils::FormatFloat(1e10f), "10000000000"},
        {CommonUtils::FormatDouble(1234567.891), "1234567.89"},
        {CommonUtils::FormatDate(DateTime(2024, 3, 5, 17, 4, 9), "yyyy-MM-dd HH:mm:ss"),
         "2024-03-05 17:04:09"},

        {left(91 * day, true), clock + "90d+"},
        {left(90 * day + 5 * hour), "90d 5h"},
        {left(day + 30 * minute), "1d"},
        {left(2 * hour + 30), " 2h"},
        {left(hour + minute + 59), " 1h 1m"},
        {left(5 * minute), " 5m"},
        {left(5 * minute + 1), " 5m 1s"},
        {left(45, true), clock + " 45s"},
        {left(0), " 0s"},
        {CommonUtils::FormatSecondsLeft(90061, false), "1d 1h"},

        {CommonUtils::ParseVector3ToString({1.5f, 0, -12.25f}), "1.5/0/-12.25"},
        {CommonUtils::ParseVector3ToString({infinity, 0, 0}), "Infinity/0/0"},
        {CommonUtils::ParseVector2ToString({0.125f, 7}), "0.13/7"},
        {CommonUtils::ParseColorToString({0.5f, 0.25f, 1, 0.3f}), "0.5/0.25/1/1"},
    };
}

}  // namespace

TEST(NumberTextsTest, AreTheSameOnEveryMachine) {
    for (const auto& [written, expected] : Texts()) EXPECT_EQ(written, expected);
    // Lives until the end of the test, so the reading below happens under the other locale too.
    const OtherLocale other;
    for (const auto& [written, expected] : Texts()) EXPECT_EQ(written, expected);
    EXPECT_EQ(CommonUtils::ParseFloat("1.5"), 1.5f);
    DateTime read;
    EXPECT_TRUE(CommonUtils::TryParseDate("2024-03-05 17:04:09", read));
    EXPECT_EQ(read, DateTime(2024, 3, 5, 17, 4, 9));
}

TEST(NumberTextsTest, LargeAmountsAreShort) {
    struct BigCase {
        double value, threshold;
        std::string text;
    };
    // A value up to and including the threshold is written without a suffix, rounded to a whole
    // number. Above it one decimal is kept. The unit is chosen before rounding, so 999.96 million
    // becomes 1000M and not 1B.
    for (const auto& [value, threshold, text] : std::initializer_list<BigCase>{
             {10000, 10000, "10000"},
             {10001, 10000, "10K"},
             {12345, 10000, "12.3K"},
             {1234.56, 10000, "1235"},
             {999, 0, "999"},
             {1500000, 0, "1.5M"},
             {999.96e6, 0, "1000M"},
             {1e12, 0, "1T"},
             {1e15, 0, "1aa"},
             {1e18, 0, "1ab"},
             {1e93, 0, "1bb"},
             {std::numeric_limits<double>::max(), 0, "179.8dz"},
             {infinity, 0, "Infinity"},
             {notANumber, 0, "NaN"},
         }) {
        EXPECT_EQ(BigNumberFormatter::Format(value, threshold), text);
    }
    const auto& suffixes = BigNumberFormatter::BuildSuffixes();
    // The index is the power of a thousand: 1e93 is 1000 to the 31st and gets "bb". It follows
    // "az" directly because a pair whose second letter comes before its first, such as "ba", is
    // left out. The largest double needs index 102.
    EXPECT_EQ(suffixes[30] + suffixes[31] + suffixes[102] + suffixes[119], "azbbdzeu");
    const OtherLocale other;
    EXPECT_EQ(BigNumberFormatter::Format(1500000, 0), "1,5M");
}

TEST(NumberTextsTest, WhatCannotBeReadIsReportedAndBecomesOnes) {
    const auto site = PositionParseSite::SnareSyncPosition1;
    EXPECT_EQ(CommonUtils::ParseStringToVector3("1.5/2/3", site), (Vec3{1.5f, 2, 3}));
    // Parts beyond the third are ignored without an error.
    EXPECT_EQ(CommonUtils::ParseStringToVector3("1/2/3/4", site), (Vec3{1, 2, 3}));
    EXPECT_EQ(CommonUtils::ParseStringToColor("0.5/0.25/1/0", ""), (Color{0.5f, 0.25f, 1, 0}));
    EXPECT_EQ(TakeLoggedErrors(), "");

    // Besides missing and empty parts, a decimal comma, NaN, infinity and a number too large for a
    // float are refused. One bad part turns the whole vector into ones.
    for (const auto* text :
         {"", "1.5/2", "/2/3", "1/2/", "1/x/3", "1/2,5/3", "1/nan/3", "1/inf/3", "1/1e99/3"}) {
        EXPECT_EQ(CommonUtils::ParseStringToVector3(text, site), (Vec3{1, 1, 1})) << text;
        EXPECT_TRUE(
            TakeLoggedErrors().starts_with("ParseStringToVector3: stackTrace: SnareSyncPosition1 - error: "));
    }
    EXPECT_EQ(CommonUtils::ParseStringToVector2("1", "Weapon Skin - Tilling Parse"), (Vec2{1, 1}));
    EXPECT_TRUE(
        TakeLoggedErrors().starts_with("ParseStringToVector2: stackTrace: Weapon Skin - Tilling Parse"));
    EXPECT_EQ(CommonUtils::ParseStringToColor("0/0/0", ""), (Color{1, 1, 1, 1}));
    // Colors are reported under the name of the vector reader.
    EXPECT_TRUE(TakeLoggedErrors().starts_with("ParseStringToVector3: "));
    // Unlike infinity, which is written out, NaN gives an empty text and an error.
    EXPECT_EQ(CommonUtils::ParseVector3ToString({0, notANumber, 0}), "");
    EXPECT_EQ(TakeLoggedErrors(), "ParseVector3ToString: error: 0/NaN/0\n");

    // The readers of single values throw instead of falling back to a value. Names of an enum are
    // matched without regard to case.
    EXPECT_THROW(CommonUtils::ParseFloat("x"), std::exception);
    EXPECT_THROW(CommonUtils::ParseDate("yesterday"), std::exception);
    EXPECT_THROW(CommonUtils::ParseEnum<PositionParseSite>("Nowhere"), std::exception);
    EXPECT_EQ(CommonUtils::ParseEnum<PositionParseSite>("snaresyncposition1"), site);
}
