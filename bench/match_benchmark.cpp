#include <benchmark/benchmark.h>

#include "bench/processor_time.h"
#include "engine/draw/gpu.h"
#include "engine/draw/window.h"
#include "engine/log/log.h"
#include "tests/whole_match.h"

// Two minutes of a match with nine bots, HUD and all. A frame has 16.7 ms on a phone. Only what the program
// does itself: the driver takes the calls and does nothing.
void PlayMatch(benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Window::Open("benchmark", 1280, 720);
    for (auto _ : state) {
        WholeMatch match(ClassType::Gunner, 21);
        Gpu::Stub();
        std::vector<double> frames;
        for (int i = 0; i < 60 * 120; ++i) {
            const double start = ProcessorMilliseconds(CLOCK_THREAD_CPUTIME_ID);
            if (!match.RunFrame()) break;
            frames.push_back(ProcessorMilliseconds(CLOCK_THREAD_CPUTIME_ID) - start);
        }
        std::ranges::sort(frames);
        state.counters["median_ms"] = frames[frames.size() / 2];
        state.counters["99th_of_100_ms"] = frames[frames.size() * 99 / 100];
        state.counters["longest_ms"] = frames.back();
    }
    TakeLoggedErrors();
}
BENCHMARK(PlayMatch)->Unit(benchmark::kSecond)->Iterations(1)->Repetitions(1);
