/*
 * Counts down to a fixed end on the server's clock. Each step carries the time left at which it is
 * over, and writes the new value back into its countdown when that is reached. A step holds a
 * reference, so the countdown must outlive it.
 */
#include "game/core/countdown.h"

#include <algorithm>

#include "game/core/session_data.h"

namespace {

constexpr auto second = TimeSpan::FromMicroseconds(1'000'000);

}

Countdown::Countdown(DateTime end) : end(end), left(end - SessionData::GetServerTime()) {}

Countdown::Countdown(TimeSpan left) : end(SessionData::GetServerTime() + left), left(left) {}

Countdown Countdown::ToMidnight() {
    return Countdown(SessionData::GetServerTime().Date() + TimeSpan::FromDays(1));
}

Countdown::Step Countdown::NextSecond() { return {*this, left - second}; }

Countdown::Step Countdown::NextChange() {
    const int unit = left.Days() > 0 ? 3600 : left.TotalHours() >= 1 ? 60 : 1;
    if (unit == 1) return {*this, std::max(left - second, TimeSpan())};
    const auto length = unit * second.Microseconds();
    // Taking off one microsecond makes a whole unit move on to the next lower one: 2:00:30 leads
    // to 2:00:00, and 2:00:00 to 1:59:00.
    return {*this, TimeSpan::FromMicroseconds((left.Microseconds() - 1) / length * length)};
}

// A step that comes a frame late still shows the time it was meant for, or whole hours would read 59 minutes.
bool Countdown::Step::IsOver() {
    const auto left = countdown.end - SessionData::GetServerTime();
    if (left > next) return false;
    // A second or more behind, as after a sleep of the phone, the true time counts instead.
    countdown.left = next - left < second ? next : left;
    return true;
}
