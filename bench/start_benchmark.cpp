// What a player waits for. It needs a display: xvfb-run build/benchmarks --benchmark_filter=Start

#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include <chrono>

#include "engine/storage/preferences.h"
#include "game/core/save_load_data.h"
#include "tests/journeys/local_server.h"
#include "tests/temporary_folder.h"

namespace {

/// Starts the game, ends it when it logs this, and returns the most memory it had, in megabytes.
double RunUntilItLogs(const std::string& text, const std::string& storage) {
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("no pipe");
    const auto game = ProgramBeside("boltyard");
    const auto process = fork();
    if (process == 0) {
        dup2(ends[1], STDOUT_FILENO);
        execl(game.c_str(), game.c_str(), "--storage", storage.c_str(), nullptr);
        _exit(1);
    }
    close(ends[1]);
    std::string log;
    for (char letter; log.find(text) == log.npos && read(ends[0], &letter, 1) == 1;) log += letter;
    close(ends[0]);
    kill(process, SIGKILL);
    rusage usage;
    wait4(process, nullptr, 0, &usage);
    return static_cast<double>(usage.ru_maxrss) / 1024;
}

void StartToTheLoginScreen(benchmark::State& state) {
    const TemporaryFolder folder;
    const LocalServer server(folder.path + "/server");
    Preferences::Open(folder.path + "/player");
    SaveLoadData::Data.CurrentLanguageType = LanguageType::English;  // else it is asked for first
    SaveLoadData::Save();
    Preferences::Open("");  // or the game would take another folder
    for (auto _ : state)
        state.counters["megabytes"] = RunUntilItLogs("Login_screen", folder.path + "/player");
}
BENCHMARK(StartToTheLoginScreen)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

}  // namespace
