/*
 * Queues work for the driver and does it in the order it came, a slice in each Step.
 */
#include "engine/draw/preparation.h"

#include <chrono>
#include <deque>

#include "engine/draw/gpu.h"
#include "engine/draw/program.h"

namespace {
std::deque<std::function<void()>> waiting;
}

void Preparation::Add(std::function<void()> work) {
    if (Gpu::IsThere()) waiting.push_back(std::move(work));
}

void Preparation::Step() {
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::milliseconds(3);
    for (auto left = waiting.size(); left > 0; --left) {  // what is added meanwhile waits for the next frame
        const auto work = std::move(waiting.front());
        waiting.pop_front();
        work();
        // Asked only after a piece of work, so a long queue still moves by at least one each
        // frame.
        if (Clock::now() > end) return;
    }
    Program::FreeCompiler();
}
