#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// A length of time, in microseconds.
class TimeSpan {
public:
    constexpr TimeSpan() = default;
    static constexpr TimeSpan FromMicroseconds(std::int64_t microseconds) { return TimeSpan(microseconds); }
    static TimeSpan FromSeconds(double seconds);
    static TimeSpan FromDays(double days) { return FromSeconds(days * 86400); }
    /// Reads "17:00", "17:00:30.5" or "2.17:00:00", which begins with days.
    static std::optional<TimeSpan> Parse(std::string_view text);

    constexpr std::int64_t Microseconds() const { return microseconds_; }
    constexpr double TotalSeconds() const { return static_cast<double>(microseconds_) / 1e6; }
    constexpr double TotalMinutes() const { return TotalSeconds() / 60; }
    constexpr double TotalHours() const { return TotalSeconds() / 3600; }
    constexpr double TotalDays() const { return TotalSeconds() / 86400; }

    /// The parts of the length, as a clock shows them; all are negative for a negative length.
    constexpr int Days() const { return static_cast<int>(microseconds_ / 86'400'000'000); }
    constexpr int Hours() const { return static_cast<int>(microseconds_ / 3'600'000'000 % 24); }
    constexpr int Minutes() const { return static_cast<int>(microseconds_ / 60'000'000 % 60); }
    constexpr int Seconds() const { return static_cast<int>(microseconds_ / 1'000'000 % 60); }

    /// The pattern may hold d, hh, mm and ss; all else stays as it is.
    std::string ToString(std::string_view pattern = "d.hh:mm:ss") const;

    constexpr auto operator<=>(const TimeSpan&) const = default;
    constexpr TimeSpan operator-() const { return TimeSpan(-microseconds_); }
    constexpr TimeSpan operator+(TimeSpan other) const {
        return TimeSpan(microseconds_ + other.microseconds_);
    }
    constexpr TimeSpan operator-(TimeSpan other) const { return *this + -other; }

private:
    explicit constexpr TimeSpan(std::int64_t microseconds) : microseconds_(microseconds) {}

    std::int64_t microseconds_ = 0;
};

/// A moment of the calendar from the year 1 to the year 9999. It does not know whether it is UTC or local
/// time.
class DateTime {
public:
    /// The first moment of the year 1.
    constexpr DateTime() = default;
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

    static DateTime UtcNow();
    static DateTime Now();  // local
    /// Reads "2024-05-01", "2024-05-01 17:00:30", "05/01/2024 17:00" and ISO 8601. A time with an offset
    /// becomes UTC.
    static std::optional<DateTime> Parse(std::string_view text);

    int Year() const;
    int Month() const;
    int Day() const;
    int DayOfWeek() const;  // 0 is Sunday
    DateTime Date() const;  // midnight
    TimeSpan TimeOfDay() const { return *this - Date(); }
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }

    DateTime ToLocal() const;  // from UTC
    DateTime ToUtc() const;    // from local time

    /// The pattern may hold yyyy, MM, dd, HH, mm and ss; all else stays as it is.
    std::string ToString(std::string_view pattern = "yyyy-MM-dd HH:mm:ss") const;
    std::string ToIso() const;

    constexpr auto operator<=>(const DateTime&) const = default;
    /// Stays at the first or last moment instead of passing it.
    DateTime operator+(TimeSpan length) const;
    DateTime operator-(TimeSpan length) const { return *this + -length; }
    DateTime& operator+=(TimeSpan length) { return *this = *this + length; }
    constexpr TimeSpan operator-(DateTime other) const { return sinceYear1_ - other.sinceYear1_; }

private:
    TimeSpan sinceYear1_;
};
