#include <benchmark/benchmark.h>

#include <fstream>
#include <optional>

#include "bench/processor_time.h"
#include "engine/application.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/draw/camera.h"
#include "engine/draw/render_quality.h"
#include "engine/draw/render_target.h"
#include "engine/draw/screen.h"
#include "engine/draw/window.h"
#include "engine/log/log.h"
#include "game/match/gameplay_controller.h"
#include "game/match/player_in_gameplay.h"
#include "tests/whole_match.h"

namespace {

bool IsInView(const IPlayerInGameplay& player) {
    constexpr float farthest = 30;
    const Vec3 at = Camera::Main()->WorldToScreen(player.CenterPosition());
    return player.LifeState == PlayerLifeState::Alive && at.z > 0 && at.z < farthest && at.x > 0 &&
           at.x < Screen::width && at.y > 0 && at.y < Screen::height;
}

int HeroesInView() {
    return static_cast<int>(std::ranges::count_if(GameplayController::Players,
                                                  [](const auto& entry) { return IsInView(*entry.second); }));
}

/// The first moment of a match at which eight heroes are in view.
void PlayUntilManyMeet() {
    static std::optional<WholeMatch> match;
    if (match) return;
    Random::engine.seed(5);
    match.emplace(ClassType::Gunner, 21);
    while (HeroesInView() < 8 && match->RunFrame()) {
    }
}

}  // namespace

// What the driver spends on a fight that stands still, here in software: on a phone it is battery and heat.
// The arguments: width, height, quality.
void DrawFight(benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("LP_NUM_THREADS", "0", 1);  // threads that wait for each other would count, too
    PlayUntilManyMeet();
    Window::Open("benchmark", static_cast<int>(state.range(0)), static_cast<int>(state.range(1)));
    RenderQuality::current = RenderQuality::levels[state.range(2)];
    for (int i = 0; i < 60; ++i) Application::RunFrame(0);  // shaders and pictures come one by one
    if (const auto* folder = std::getenv("PICTURES"))
        std::ofstream(
            Join(folder, "/", std::to_string(state.range(0)), "_", std::to_string(state.range(2)), ".png"),
            std::ios::binary)
            << RenderTarget::ReadWindow().ToPng();
    const double start = ProcessorMilliseconds(CLOCK_PROCESS_CPUTIME_ID);
    for (auto _ : state) Application::RunFrame(0);
    state.counters["heroes"] = HeroesInView();
    state.counters["processor_ms"] =
        (ProcessorMilliseconds(CLOCK_PROCESS_CPUTIME_ID) - start) / static_cast<double>(state.iterations());
    Window::Close();
    TakeLoggedErrors();
}
BENCHMARK(DrawFight)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(40)
    ->Args({1280, 720, 1})
    ->Args({320, 180, 1})
    ->Args({1280, 720, 0})
    ->Args({1280, 720, 2})
    ->Args({1280, 720, 3});
