#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/data/date_time.h"
#include "engine/data/enumeration.h"
#include "engine/data/math.h"
#include "engine/data/random.h"
#include "game/common/position_parse_site.h"

/// Texts of numbers, dates, lengths of time, vectors and colours, equal on every machine, and small
/// calculations. What cannot be read throws, except where it says otherwise.
class CommonUtils {
public:
    static std::string FormatNumber(std::int32_t value);  // 1,234,567
    static std::string FormatNumberLong(std::int64_t value);
    /// An amount of money; short when it is large.
    static std::string FormatAmount(std::int64_t amount);
    static std::string FormatFloat(float value);  // at most two decimals
    static std::string FormatDouble(double value);
    static float ParseFloat(std::string_view text);

    static std::string FormatDate(DateTime moment, std::string_view format) {
        return moment.ToString(format);
    }
    static DateTime ParseDate(std::string_view text);
    static bool TryParseDate(std::string_view text, DateTime& moment);

    /// The two largest units that apply: "1d 5h". Without days it begins with a space.
    static std::string FormatTimeLeft(TimeSpan span, bool withClockIcon);
    static std::string FormatSecondsLeft(std::int32_t seconds, bool withClockIcon);

    // "1.5/0/-12.25". A vector that holds no number becomes an empty text; a text that cannot be read is
    // reported and becomes ones.
    static std::string ParseVector3ToString(Vec3 v);
    static void AppendVector3(std::string& text, Vec3 v);
    static std::string ParseVector2ToString(Vec2 v);
    static std::string ParseColorToString(Color c);  // always opaque
    static Vec3 ParseStringToVector3(std::string_view text, PositionParseSite site);
    static Vec2 ParseStringToVector2(std::string_view text, std::string_view callerTag);
    static Color ParseStringToColor(std::string_view text, std::string_view callerTag);

    /// The last of the ascending thresholds that the value reaches.
    static int FindRangeIndex(const std::vector<int>& thresholds, int value, int notFound);

    /// Leads 0 to 2 to 0 to max, and stays between min and max.
    static float ScaleToRange(float value, float min, float max);

    struct Launch {
        Vec3 velocity;
        float flightTime = -1;
    };
    /// How to shoot at a target in a flat arc; gravity is negative. No time when it is out of reach.
    static Launch SolveBallisticLaunch(Vec3 start, Vec3 target, float speed, float gravity);
    static bool TryGetBallisticVelocity(Vec3 start, Vec3 target, float speed, Vec3& velocity, float gravity);

    template <class List>
    static void Shuffle(List& list) {
        Random::Shuffle(list);
    }

    /// The member of this name, in upper or lower case.
    template <class E>
    static E ParseEnum(std::string_view text) {
        return static_cast<E>(FindMember(TableOf(E{}), text));
    }

private:
    static int FindMember(const EnumTable& table, std::string_view name);
};
