#pragma once

#include <sys/mman.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <csignal>
#include <new>

/// A process of its own, which ends with this one.
template <class Work>
pid_t Fork(const Work& work) {
    const auto process = fork();
    if (process != 0) return process;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    _exit(work());
}

/// Something that they all read and write.
template <class T>
T* ShareWithForks() {
    return new (mmap(nullptr, sizeof(T), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) T();
}
