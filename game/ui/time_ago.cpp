/*
 * Writes a span in days, hours or minutes, rounded to the nearest whole: 90 minutes are 1.5 hours
 * and give "2h". With mostDays 30, older moments stay at "30d".
 */
#include "game/ui/time_ago.h"

#include "game/core/session_data.h"

std::string TimeAgo(DateTime moment, int mostDays) {
    const auto span = SessionData::GetServerTime() - moment;
    const auto in = [](double units, const char* unit) { return std::to_string(std::lround(units)) + unit; };
    if (span.TotalDays() >= mostDays) return in(mostDays, "d");
    if (span.TotalDays() >= 1) return in(span.TotalDays(), "d");
    if (span.TotalHours() >= 1) return in(span.TotalHours(), "h");
    return in(std::max(span.TotalMinutes(), 1.0), "m");
}
