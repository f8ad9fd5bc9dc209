#pragma once

#include <sys/prctl.h>
#include <unistd.h>

#include <csignal>

/// A process of its own, which ends with this one.
template <class Work>
pid_t Fork(const Work& work) {
    const auto process = fork();
    if (process != 0) return process;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    _exit(work());
}
