#include "tests/machine_clock.h"

#include <sys/syscall.h>
#include <time.h>
#include <unistd.h>

// Takes the place of the C library's function for the whole test program.
extern "C" int clock_gettime(clockid_t clock, timespec* time) {
    const auto result = syscall(SYS_clock_gettime, clock, time);
    if (clock == CLOCK_REALTIME) time->tv_sec += machineClockOffset;
    return static_cast<int>(result);
}
