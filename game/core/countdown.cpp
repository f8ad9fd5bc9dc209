#include "game/core/countdown.h"

#include <algorithm>

#include "game/core/session_data.h"

namespace {

constexpr auto second = TimeSpan::FromMicroseconds(1'000'000);

}

Countdown::Countdown(DateTime end) : end_(end), left_(end - SessionData::GetServerTime()) {}

Countdown::Countdown(TimeSpan left) : end_(SessionData::GetServerTime() + left), left_(left) {}

Countdown Countdown::ToMidnight() {
    return Countdown(SessionData::GetServerTime().Date() + TimeSpan::FromDays(1));
}

Countdown::Step Countdown::NextSecond() { return {*this, left_ - second}; }

Countdown::Step Countdown::NextChange() {
    const int unit = left_.Days() > 0 ? 3600 : left_.TotalHours() >= 1 ? 60 : 1;
    if (unit == 1) return {*this, std::max(left_ - second, TimeSpan())};
    const auto length = unit * second.Microseconds();
    return {*this, TimeSpan::FromMicroseconds((left_.Microseconds() - 1) / length * length)};
}

// A step that comes a frame late still shows the time it was meant for, or whole hours would read 59 minutes.
bool Countdown::Step::IsOver() {
    const auto left = countdown_.end_ - SessionData::GetServerTime();
    if (left > next_) return false;
    countdown_.left_ = next_ - left < second ? next_ : left;
    return true;
}
