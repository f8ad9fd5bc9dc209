#include "engine/draw/preparation.h"

#include <chrono>
#include <deque>

#include "engine/draw/gpu.h"

namespace {
std::deque<std::function<void()>> waiting;
}

void Preparation::Add(std::function<void()> work) {
    if (Gpu::IsThere()) waiting.push_back(std::move(work));
}

void Preparation::Step() {
    using Clock = std::chrono::steady_clock;
    for (const auto end = Clock::now() + std::chrono::milliseconds(3); !waiting.empty();) {
        const auto work = std::move(waiting.front());
        waiting.pop_front();
        work();
        if (Clock::now() > end) return;
    }
}
