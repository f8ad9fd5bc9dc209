#pragma once

#include <time.h>

/// What one thread or all of them have spent, as CLOCK_THREAD_CPUTIME_ID and CLOCK_PROCESS_CPUTIME_ID tell.
inline double ProcessorMilliseconds(clockid_t clock) {
    timespec now;
    clock_gettime(clock, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}
