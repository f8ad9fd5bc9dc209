#include "engine/data/date_time.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cmath>
#include <ctime>
#include <utility>

namespace {

using namespace std::chrono;

constexpr sys_days year1 = 1y / January / 1;
constexpr TimeSpan lastMoment =
    TimeSpan::FromMicroseconds(microseconds(sys_days(10000y / January / 1) - year1).count() - 1);
constexpr std::int64_t microsecondsPerDay = 86'400'000'000;

year_month_day CalendarOf(TimeSpan sinceYear1) {
    return year1 + days(sinceYear1.Microseconds() / microsecondsPerDay);
}

/// Takes numbers and separators from the front of a text.
class Scanner {
public:
    explicit Scanner(std::string_view text) : rest_(text) {}

    bool Take(char letter) {
        if (!rest_.starts_with(letter)) return false;
        rest_.remove_prefix(1);
        return true;
    }
    /// At most this many digits.
    std::optional<int> Number(std::size_t digits) {
        int number = 0;
        const auto end = rest_.data() + std::min(digits, rest_.size());
        const auto [stop, error] = std::from_chars(rest_.data(), end, number);
        if (error != std::errc() || number < 0 || rest_.front() == '-') return {};
        rest_.remove_prefix(stop - rest_.data());
        return number;
    }
    /// The digits after a point, as microseconds.
    std::int64_t Fraction() {
        std::int64_t microseconds = 0;
        for (int scale = 100'000; !rest_.empty() && rest_.front() >= '0' && rest_.front() <= '9';
             scale /= 10) {
            microseconds += (rest_.front() - '0') * scale;
            rest_.remove_prefix(1);
        }
        return microseconds;
    }
    bool IsAtEnd() const { return rest_.empty(); }

private:
    std::string_view rest_;
};

// "17:00", with or without seconds
std::optional<TimeSpan> TakeClock(Scanner& text) {
    const auto hour = text.Number(2);
    if (!hour || *hour > 23 || !text.Take(':')) return {};
    const auto minute = text.Number(2);
    if (!minute || *minute > 59) return {};
    std::int64_t microseconds = (*hour * 60 + *minute) * 60'000'000LL;
    if (text.Take(':')) {
        const auto second = text.Number(2);
        if (!second || *second > 59) return {};
        microseconds += *second * 1'000'000LL;
        if (text.Take('.')) microseconds += text.Fraction();
    }
    return TimeSpan::FromMicroseconds(microseconds);
}

// "2024-05-01" or "05/01/2024"
std::optional<DateTime> TakeDate(Scanner& text) {
    const auto first = text.Number(4);
    const char separator = text.Take('/') ? '/' : '-';
    if (!first || (separator == '-' && !text.Take('-'))) return {};
    const auto second = text.Number(2);
    if (!second || !text.Take(separator)) return {};
    const auto third = text.Number(4);
    if (!third) return {};
    const bool isYearFirst = separator == '-' || *first > 31;
    const int year = isYearFirst ? *first : *third;
    const int month = isYearFirst ? *second : *first;
    const int day = isYearFirst ? *third : *second;
    const auto date = std::chrono::year(year) / month / day;
    if (year < 1 || !date.ok()) return {};
    return DateTime(year, month, day);
}

// "Z" or "+07:00"; nothing is no offset
std::optional<TimeSpan> TakeOffset(Scanner& text) {
    if (text.IsAtEnd() || text.Take('Z')) return TimeSpan();
    const bool isBehind = text.Take('-');
    if (!isBehind && !text.Take('+')) return {};
    const auto offset = TakeClock(text);
    return offset && isBehind ? -*offset : offset;
}

/// Replaces each run of a letter that it knows by a number of as many digits.
template <class Number>
std::string Fill(std::string_view pattern, const Number& numberFor) {
    std::string text;
    for (std::size_t i = 0; i < pattern.size();) {
        const auto end = std::min(pattern.find_first_not_of(pattern[i], i), pattern.size());
        const std::optional<int> number = numberFor(pattern[i]);
        if (number) {
            const auto digits = std::to_string(std::abs(*number));
            text.append(std::max(end - i, digits.size()) - digits.size(), '0').append(digits);
        } else {
            text.append(pattern.substr(i, end - i));
        }
        i = end;
    }
    return text;
}

std::int64_t OffsetAt(std::time_t utc) {
    std::tm local{};
    localtime_r(&utc, &local);
    return local.tm_gmtoff;
}

std::time_t SecondsSince1970(DateTime moment) {
    return static_cast<std::time_t>(std::floor((moment - DateTime(1970, 1, 1)).TotalSeconds()));
}

}  // namespace

TimeSpan TimeSpan::FromSeconds(double seconds) {
    constexpr double most = 1e12;  // more than 9999 years, and far from an overflow
    return TimeSpan(std::isnan(seconds) ? 0 : std::llround(std::clamp(seconds, -most, most) * 1e6));
}

std::optional<TimeSpan> TimeSpan::Parse(std::string_view text) {
    const bool isNegative = text.starts_with('-');
    if (isNegative) text.remove_prefix(1);
    int days = 0;
    if (const auto point = text.find('.'); point < text.find(':')) {
        Scanner front(text.substr(0, point));
        const auto number = front.Number(7);
        if (!number || !front.IsAtEnd()) return {};
        days = *number;
        text.remove_prefix(point + 1);
    }
    Scanner scanner(text);
    const auto clock = TakeClock(scanner);
    if (!clock || !scanner.IsAtEnd()) return {};
    const auto length = *clock + FromMicroseconds(days * microsecondsPerDay);
    return isNegative ? -length : length;
}

std::string TimeSpan::ToString(std::string_view pattern) const {
    const auto text = Fill(pattern, [this](char letter) -> std::optional<int> {
        switch (letter) {
            case 'd':
                return Days();
            case 'h':
                return Hours();
            case 'm':
                return Minutes();
            case 's':
                return Seconds();
            default:
                return {};
        }
    });
    return microseconds_ < 0 ? "-" + text : text;
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second)
    : sinceYear1_(TimeSpan::FromMicroseconds(
          microseconds(sys_days(std::chrono::year(year) / month / day) - year1).count() +
          ((hour * 60 + minute) * 60LL + second) * 1'000'000)) {}

DateTime DateTime::UtcNow() {
    const auto now = duration_cast<microseconds>(system_clock::now().time_since_epoch());
    return DateTime(1970, 1, 1) + TimeSpan::FromMicroseconds(now.count());
}

DateTime DateTime::Now() { return UtcNow().ToLocal(); }

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    Scanner scanner(text);
    const auto date = TakeDate(scanner);
    if (!date || scanner.IsAtEnd()) return date;
    if (!scanner.Take(' ') && !scanner.Take('T')) return {};
    const auto clock = TakeClock(scanner);
    if (!clock) return {};
    const auto offset = TakeOffset(scanner);
    if (!offset || !scanner.IsAtEnd()) return {};
    return *date + *clock - *offset;
}

int DateTime::Year() const { return int(CalendarOf(sinceYear1_).year()); }
int DateTime::Month() const { return static_cast<int>(unsigned(CalendarOf(sinceYear1_).month())); }
int DateTime::Day() const { return static_cast<int>(unsigned(CalendarOf(sinceYear1_).day())); }

int DateTime::DayOfWeek() const {
    return static_cast<int>((sinceYear1_.Microseconds() / microsecondsPerDay + 1) %
                            7);  // it began with a Monday
}

DateTime DateTime::Date() const {
    DateTime midnight;
    midnight.sinceYear1_ =
        TimeSpan::FromMicroseconds(sinceYear1_.Microseconds() / microsecondsPerDay * microsecondsPerDay);
    return midnight;
}

DateTime DateTime::ToLocal() const {
    return *this + TimeSpan::FromSeconds(static_cast<double>(OffsetAt(SecondsSince1970(*this))));
}

DateTime DateTime::ToUtc() const {
    const auto local = SecondsSince1970(*this);
    const auto offset = OffsetAt(local - OffsetAt(local));
    return *this - TimeSpan::FromSeconds(static_cast<double>(offset));
}

std::string DateTime::ToString(std::string_view pattern) const {
    return Fill(pattern, [this](char letter) -> std::optional<int> {
        switch (letter) {
            case 'y':
                return Year();
            case 'M':
                return Month();
            case 'd':
                return Day();
            case 'H':
                return Hour();
            case 'm':
                return Minute();
            case 's':
                return Second();
            default:
                return {};
        }
    });
}

std::string DateTime::ToIso() const {
    auto text = ToString("yyyy-MM-ddTHH:mm:ss");
    if (const auto fraction = sinceYear1_.Microseconds() % 1'000'000; fraction != 0) {
        const auto digits = std::to_string(fraction);
        text.append(".").append(6 - digits.size(), '0').append(digits);
    }
    return text;
}

DateTime DateTime::operator+(TimeSpan length) const {
    DateTime moment;
    moment.sinceYear1_ = std::clamp(sinceYear1_ + length, TimeSpan(), lastMoment);
    return moment;
}
