/*
 * Converts numbers, dates, time spans, vectors and colors to text and back, and computes ranges
 * and ballistic throws. Vectors and colors share one form, their parts separated by slashes,
 * written by AppendParts and read by ReadParts. Failures are told in two ways: the parsers of
 * single values and FindMember throw, while ReadParts logs and gives ones.
 */
#include "game/common/common_utils.h"

#include <array>
#include <charconv>
#include <numbers>
#include <stdexcept>

#include "engine/data/text.h"
#include "engine/log/log.h"
#include "game/common/big_number_formatter.h"
#include "game/common/number_text.h"
#include "game/data/remote_config_manager.h"

namespace {

// Appends to what the text already holds. The start is remembered so that no slash comes before
// the first part, and so that a NaN in any part takes back all that was added here, after logging
// it.
template <std::size_t count>
void AppendParts(std::string& text, const char* tag, const std::array<float, count>& parts) {
    const auto start = text.size();
    for (const float part : parts) {
        if (text.size() > start) text += '/';
        text += CommonUtils::FormatFloat(part);
    }
    if (std::ranges::none_of(parts, [](float part) { return std::isnan(part); })) return;
    LogError(Join(tag, ": error: ", text.substr(start)));
    text.resize(start);
}

template <std::size_t count>
std::string WriteParts(const char* tag, const std::array<float, count>& parts) {
    std::string text;
    AppendParts(text, tag, parts);
    return text;
}

// The first parts of a text; ones when it cannot be read.
template <std::size_t count>
std::array<float, count> ReadParts(std::string_view text, std::string_view tag, std::string_view caller) {
    std::array<float, count> parts;
    try {
        auto rest = text;
        for (std::size_t i = 0; i < count; ++i) {
            const auto end = std::min(rest.size(), rest.find('/'));
            // Only the last part may run to the end of the text. For three parts "1/2" throws
            // here, while in "1/2/3/4" the fourth is ignored.
            if (i + 1 < count && end == rest.size()) throw std::invalid_argument("a part is missing");
            parts[i] = CommonUtils::ParseFloat(rest.substr(0, end));
            // The last part may have no slash behind it, so the step is limited to what is left.
            rest.remove_prefix(std::min(rest.size(), end + 1));
        }
    } catch (const std::exception& error) {
        LogError(Join(tag, ": stackTrace: ", caller, " - error: ", error.what(), " - input: ", text));
        // Parts that were read before the failure are dropped too: "5/x/3" gives 1, 1, 1.
        parts.fill(1);
    }
    return parts;
}

}  // namespace

std::string CommonUtils::FormatNumber(std::int32_t value) { return FormatNumberLong(value); }

std::string CommonUtils::FormatNumberLong(std::int64_t value) {
    auto text = std::to_string(value);
    const std::size_t first = value < 0 ? 1 : 0;
    // Goes from the end to the front, so the places still to come do not shift. 1234567 gets a
    // comma at 4, then at 1: 1,234,567. A minus sign is not counted as a digit, so -123 gets no
    // comma.
    for (auto place = text.size(); place > first + 3;) text.insert(place -= 3, 1, ',');
    return text;
}

std::string CommonUtils::FormatAmount(std::int64_t amount) {
    if (amount < RemoteConfigManager::Config->LNGSFA) return FormatNumberLong(amount);
    // The formatter has a bound of its own: an amount that passes the configured one but is not
    // above 1000000 is still written in full.
    return BigNumberFormatter::Format(static_cast<double>(amount), 1'000'000);
}

std::string CommonUtils::FormatFloat(float value) { return RoundedText(value, 7, 2); }
std::string CommonUtils::FormatDouble(double value) { return RoundedText(value, 15, 2); }

float CommonUtils::ParseFloat(std::string_view text) {
    auto number = Trim(text);
    if (number.starts_with('+')) number.remove_prefix(1);
    float value = 0;
    const auto end = number.data() + number.size();
    const auto read = FromChars(number.data(), end, value);
    // The whole text must be used up, so "1.5x" is refused although it begins with a number.
    // Infinity and NaN are refused as well.
    if (read.ec != std::errc() || read.ptr != end || !std::isfinite(value))
        throw std::invalid_argument(Join("'", text, "' is no number"));
    return value;
}

DateTime CommonUtils::ParseDate(std::string_view text) {
    DateTime moment;
    if (!TryParseDate(text, moment)) throw std::invalid_argument(Join("'", text, "' is no date"));
    return moment;
}

bool CommonUtils::TryParseDate(std::string_view text, DateTime& moment) {
    const auto parsed = DateTime::Parse(text);
    // The caller's moment keeps its old value when the text is no date.
    if (parsed) moment = *parsed;
    return parsed.has_value();
}

std::string CommonUtils::FormatTimeLeft(TimeSpan span, bool withClockIcon) {
    const std::string icon = withClockIcon ? "<sprite=\"sprite_assets\" name=\"clock\">" : "";
    const auto parts = [](int large, const char* largeUnit, int small, const char* smallUnit) {
        const auto text = std::to_string(large) + largeUnit;
        // A smaller unit of 0 is left out, and what lies below it is not shown: 2 hours and 40
        // seconds give "2h".
        return small >= 1 ? text + " " + std::to_string(small) + smallUnit : text;
    };
    // A moment that has passed shows as 0s rather than with negative parts.
    if (span < TimeSpan()) span = {};
    // Day 90 itself is still written out, as in "90d 5h"; the short form begins at 91 full days.
    if (span.Days() >= 91) return icon + "90d+";
    if (span.Days() >= 1) return icon + parts(span.Days(), "d", span.Hours(), "h");
    if (span.Hours() >= 1) return icon + " " + parts(span.Hours(), "h", span.Minutes(), "m");
    if (span.Minutes() >= 1) return icon + " " + parts(span.Minutes(), "m", span.Seconds(), "s");
    return icon + " " + std::to_string(span.Seconds()) + "s";
}

std::string CommonUtils::FormatSecondsLeft(std::int32_t seconds, bool withClockIcon) {
    return FormatTimeLeft(TimeSpan::FromSeconds(seconds), withClockIcon);
}

void CommonUtils::AppendVector3(std::string& text, Vec3 v) {
    AppendParts<3>(text, "ParseVector3ToString", {v.x, v.y, v.z});
}
std::string CommonUtils::ParseVector3ToString(Vec3 v) {
    std::string text;
    AppendVector3(text, v);
    return text;
}
std::string CommonUtils::ParseVector2ToString(Vec2 v) {
    return WriteParts<2>("ParseVector2ToString", {v.x, v.y});
}
// Alpha is always written as 1, except that a NaN is passed on so that AppendParts logs it and
// gives an empty text.
std::string CommonUtils::ParseColorToString(Color c) {
    return WriteParts<4>("ParseColorToString", {c.r, c.g, c.b, std::isnan(c.a) ? c.a : 1});
}

Vec3 CommonUtils::ParseStringToVector3(std::string_view text, PositionParseSite site) {
    const auto [x, y, z] = ReadParts<3>(text, "ParseStringToVector3", NameOf(site));
    return {x, y, z};
}
Vec2 CommonUtils::ParseStringToVector2(std::string_view text, std::string_view callerTag) {
    const auto [x, y] = ReadParts<2>(text, "ParseStringToVector2", callerTag);
    return {x, y};
}
Color CommonUtils::ParseStringToColor(std::string_view text, std::string_view callerTag) {
    const auto [r, g, b, a] = ReadParts<4>(text, "ParseStringToVector3", callerTag);
    return {r, g, b, a};
}

// The thresholds must be in ascending order. Gives the last one that is not above the value: in 0,
// 10, 20 the value 10 gives 1 and 25 gives 2. A value below the first, or an empty list, gives
// notFound.
int CommonUtils::FindRangeIndex(const std::vector<int>& thresholds, int value, int notFound) {
    const auto above = std::ranges::upper_bound(thresholds, value);
    return above == thresholds.begin() ? notFound : static_cast<int>(above - thresholds.begin()) - 1;
}

float CommonUtils::ScaleToRange(float value, float min, float max) {
    const float scaled = value / 2 * max;
    return scaled < min ? min : scaled > max ? max : scaled;
}

// The tangent T of the launch angle solves A T^2 + B T + (A - 2 speed^2 dy) = 0; of its two arcs the shorter
// flight is taken.
CommonUtils::Launch CommonUtils::SolveBallisticLaunch(Vec3 start, Vec3 target, float speed, float gravity) {
    // The signs need a gravity that is negative when it pulls down. Only x and z count as
    // distance; the height enters through way.y.
    const Vec3 way = target - start;
    const double distance = std::hypot(way.x, way.z);
    const double twice = 2.0 * speed * speed;
    const double a = gravity * distance * distance, b = twice * distance;
    const double discriminant = b * b - 4 * a * (a - twice * way.y);
    // No arc exists without gravity or horizontal distance, or when the target is out of reach.
    // With speed 10 and gravity -10 on level ground, a distance of 10 gives a discriminant of 0
    // and an angle of 45 degrees; 11 makes it negative.
    if (a == 0 || discriminant < 0) return {};

    const auto timeOf = [&](double angle) { return distance / (std::cos(angle) * speed); };
    double angle = std::atan((std::sqrt(discriminant) - b) / (2 * a));
    const double steep = std::atan((-std::sqrt(discriminant) - b) / (2 * a));
    if (!(std::abs(timeOf(angle)) < std::abs(timeOf(steep)))) angle = steep;
    double time = timeOf(angle);
    // A negative speed makes the time negative. Half a turn flips the sign of the sine, so the
    // upward part fits the positive time used below.
    if (time < 0) angle += std::numbers::pi;
    time = std::abs(time);
    // Dividing the way by the time gives the horizontal speed with its direction, so no heading
    // has to be computed.
    return {{static_cast<float>(way.x / time), static_cast<float>(std::sin(angle) * speed),
             static_cast<float>(way.z / time)},
            static_cast<float>(time)};
}

bool CommonUtils::TryGetBallisticVelocity(Vec3 start, Vec3 target, float speed, Vec3& velocity,
                                          float gravity) {
    const auto launch = SolveBallisticLaunch(start, target, speed, gravity);
    // The empty launch for a target out of reach has no flight time above 0. The velocity is then
    // set to zero instead of keeping the caller's old value.
    const bool reaches = launch.flightTime > 0;
    velocity = reaches ? launch.velocity : Vec3();
    return reaches;
}

int CommonUtils::FindMember(const EnumTable& table, std::string_view name) {
    const auto* member = table.FindIgnoringCase(name);
    if (!member) throw std::invalid_argument(Join("'", name, "' is no ", table.name));
    return member->value;
}
