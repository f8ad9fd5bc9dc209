#include <benchmark/benchmark.h>

#include <algorithm>
#include <fstream>

#include "bench/lobby.h"
#include "bench/processor_time.h"
#include "engine/application.h"
#include "engine/content/scene.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/draw/render_quality.h"
#include "engine/draw/render_target.h"
#include "engine/draw/window.h"
#include "engine/log/log.h"
#include "game/data/remote_config_manager.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/gameplay.h"
#include "game/match/player_in_gameplay.h"
#include "game/player/camera_follow_player.h"
#include "game/ui/ui_manager.h"
#include "tests/whole_match.h"

namespace {

/// Everybody meets in the middle of the map, before the eyes of the player.
void LetThemMeet() {
    static WholeMatch* match = nullptr;  // never destroyed: what it needs ends before it
    if (match) return;
    Random::engine.seed(3);  // the same heroes each time
    match = new WholeMatch(ClassType::Gunner, 21);
    Random::engine.seed(5);
    for (int i = 0; i < 120; ++i) match->RunFrame();  // until all are there
    RemoteConfigManager::Config->IT = 0;              // or they would glow
    int place = 0;
    for (const auto& [name, player] : Gameplay::Current->Players) {
        const bool isPlayer = player->IsLocal();
        const Vec3 at{static_cast<float>(place) - 6, 0, static_cast<float>(place % 2) * 1.5f - 1};
        player->Respawn(name, isPlayer ? Vec3{-3, 0, -7} : at, {});
        place += isPlayer ? 0 : 1;
    }
    CameraFollowPlayer::Instance->SteerTowards({}, 1);
    for (int i = 0; i < 20; ++i) Application::RunFrame(1 / 60.f);
}

void OpenWindow(const benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("LP_NUM_THREADS", "0", 1);  // threads that wait for each other would count, too
    Window::Open("benchmark", static_cast<int>(state.range(0)), static_cast<int>(state.range(1)));
    RenderQuality::current = RenderQuality::levels[state.range(2)];
}

// What the driver spends on a picture that stands still, here in software: on a phone it is battery and heat.
// The arguments: width, height, quality.
void MeasureFrames(benchmark::State& state, const std::string& name) {
    for (int i = 0; i < 60; ++i) Application::RunFrame(0);  // shaders and pictures come one by one
    if (const auto* folder = std::getenv("PICTURES"))
        std::ofstream(Join(folder, "/", name, "_", std::to_string(state.range(0)), "_",
                           std::to_string(state.range(2)), ".png"),
                      std::ios::binary)
            << RenderTarget::ReadWindow().ToPng();
    std::vector<double> frames;
    for (auto _ : state) {
        const double start = ProcessorMilliseconds(CLOCK_PROCESS_CPUTIME_ID);
        Application::RunFrame(0);
        frames.push_back(ProcessorMilliseconds(CLOCK_PROCESS_CPUTIME_ID) - start);
    }
    std::ranges::sort(frames);
    state.counters["processor_ms"] = frames[frames.size() / 2];  // others who use the machine disturb some
    TakeLoggedErrors();
}

}  // namespace

void DrawFight(benchmark::State& state) {
    LetThemMeet();
    OpenWindow(state);
    MeasureFrames(state, "fight");
    Window::Close();
}

void DrawLobby(benchmark::State& state) {
    OpenWindow(state);
    EnterLobby();
    UiManager::Instance->ShowPopup<LobbyPanel>();
    for (int i = 0; i < 120; ++i) Application::RunFrame(0.02f);
    MeasureFrames(state, "lobby");
    LeaveLobby();
    Window::Close();
}

BENCHMARK(DrawLobby)->Unit(benchmark::kMillisecond)->Iterations(40)->Args({1280, 720, 2});
BENCHMARK(DrawFight)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(40)
    ->Args({1280, 720, 1})
    ->Args({320, 180, 1})
    ->Args({1280, 720, 0})
    ->Args({1280, 720, 2})
    ->Args({1280, 720, 3});
