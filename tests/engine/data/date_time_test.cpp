/*
 * Covers reading, arithmetic and formatting of moments and spans of time. Parse answers text it
 * cannot read with an empty result, not with an exception, and a time with an offset is turned
 * into UTC on the way in.
 */
#include "engine/data/date_time.h"

#include <gtest/gtest.h>

TEST(DateTime, ReadsTheFormsThatServersAndFilesUse) {
    const struct {
        const char* text;
        const char* expected;
    } cases[] = {
        {"2024-05-01", "2024-05-01 00:00:00"},
        {"2024-02-29 23:59:59", "2024-02-29 23:59:59"},
        {"0001-01-01T00:00:00", "0001-01-01 00:00:00"},
        {"9999-12-31 23:59:59", "9999-12-31 23:59:59"},
        {"05/01/2024 7:05", "2024-05-01 07:05:00"},
        {"2024/5/1", "2024-05-01 00:00:00"},
        {"2024-05-01T03:00:00.5+07:00", "2024-04-30 20:00:00"},
        {"2024-12-31T23:30:00-01:00", "2025-01-01 00:30:00"},
    };
    // 03:00 at +07:00 is 20:00 UTC on the day before, and 23:30 at -01:00 falls into the next
    // year. ToString drops the half second.
    for (const auto& [text, expected] : cases) {
        const auto date = DateTime::Parse(text);
        ASSERT_TRUE(date) << text;
        EXPECT_EQ(date->ToString(), expected) << text;
        EXPECT_EQ(DateTime::Parse(date->ToIso()), date);
    }
    for (const auto* text : {"", "2024", "2023-02-29", "2024-13-01", "0000-01-01", "2024-05-01 24:00",
                             "2024-05-01x", "2024-05-01 10:00 ", "-5-01-01", "13/01/2024"}) {
        EXPECT_FALSE(DateTime::Parse(text)) << text;
    }
}

TEST(DateTime, CountsAndFormats) {
    const DateTime moment(2024, 3, 1, 5, 6, 7);
    EXPECT_EQ((moment - TimeSpan::FromDays(1)).ToString("dd/MM/yyyy HH:mm"), "29/02/2024 05:06");
    EXPECT_EQ(moment.DayOfWeek(), 5);
    EXPECT_EQ((moment - moment.Date()).ToString("hh:mm:ss"), "05:06:07");
    EXPECT_EQ(DateTime().Year(), 1);
    // Results beyond the calendar stop at its ends, the years 1 and 9999, instead of overflowing.
    EXPECT_EQ(DateTime() - TimeSpan::FromDays(1), DateTime());
    EXPECT_EQ((moment + TimeSpan::FromSeconds(1e300)).Year(), 9999);
    EXPECT_EQ(moment.ToLocal().ToUtc(), moment);
}

TEST(TimeSpan, ReadsTimesOfDay) {
    EXPECT_EQ(TimeSpan::Parse("17:05"), TimeSpan::FromSeconds(17 * 3600 + 300));
    // The sign holds for the whole span: one day and a quarter second, both negative.
    EXPECT_EQ(TimeSpan::Parse("-1.00:00:00.25")->TotalSeconds(), -86400.25);
    for (const auto* text : {"", "17", "25:00", "1:60", "a.01:00", "1:00x"})
        EXPECT_FALSE(TimeSpan::Parse(text)) << text;
    EXPECT_EQ(TimeSpan::FromDays(1.5).ToString(), "1.12:00:00");
}
