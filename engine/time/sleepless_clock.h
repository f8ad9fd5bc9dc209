#pragma once

#include <time.h>

#include <chrono>

/// Goes on while the phone sleeps, which the steady clock of Linux does not.
struct SleeplessClock {
    using duration = std::chrono::nanoseconds;
    using rep = duration::rep;
    using period = duration::period;
    using time_point = std::chrono::time_point<SleeplessClock>;
    static constexpr bool is_steady = true;

    static time_point now() {
#ifdef CLOCK_BOOTTIME
        timespec time;
        clock_gettime(CLOCK_BOOTTIME, &time);
        return time_point(std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec));
#else
        return time_point(std::chrono::steady_clock::now().time_since_epoch());
#endif
    }
};
