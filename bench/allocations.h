#pragma once

#include <benchmark/benchmark.h>

/// Of the whole program.
extern long allocations;

/// Runs the step once, then counts what it allocates.
template <class Step>
void Measure(benchmark::State& state, Step step) {
    step();
    allocations = 0;
    for (auto _ : state) step();
    state.counters["allocations"] = static_cast<double>(allocations);
}
