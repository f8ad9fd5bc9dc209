// Run it in the folder of the project: it plays the trial.
#include "bench/allocations.h"
#include "engine/application.h"
#include "engine/content/scene.h"
#include "engine/object/world.h"
#include "game/core/game_event_hub.h"
#include "game/match/gameplay_controller.h"
#include "game/player/local_player_controller.h"
#include "game/startup/addressable_manager.h"
#include "game/ui/game_popup.h"

namespace {

constexpr float frame = 1 / 60.f;

/// A match against bots, with the interface.
struct Trial {
    Trial() {
        Scene::Load("scenes/Trial.scene");
        while (GameplayController::State != GameplayState::Playing) Application::RunFrame(frame);
        for (int i = 0; i < 300; ++i) Application::RunFrame(frame);
    }
    ~Trial() {
        World::Empty(World::Scene());
        GamePopup::CloseAll(false);
        AddressableManager::ReleaseAllAssets();
        GameEventHub::ClearAll();
        GameEventHub::ClearEvent(GameEvent::Start_Change_Scene);
        GameEventHub::ClearEvent(GameEvent::Change_Scene_Done);
        GameplayController::HasServer = true;
        NetworkManager::PlayerData = nullptr;
    }
};

// Each shot flies to its end before the next one.
template <class Shot>
void MeasureShots(benchmark::State& state, Shot shoot) {
    const auto fly = [] {
        for (int i = 0; i < 45; ++i) Application::RunFrame(frame);
    };
    for (int i = 0; i < 20; ++i) {
        shoot();
        fly();
    }
    long total = 0;
    for (auto _ : state) {
        const long before = allocations;
        shoot();
        total += allocations - before;
        state.PauseTiming();
        fly();
        state.ResumeTiming();
    }
    state.counters["allocations"] = static_cast<double>(total) / static_cast<double>(state.iterations());
}

void ShotOfTheHero(benchmark::State& state) {
    const Trial trial;
    const auto hero = GameplayController::LocalPlayer;
    MeasureShots(state, [&] {
        hero->CurrentWeapon->IsReloading = false;
        hero->CurrentWeapon->Ammo = 20;
        hero->Shoot(false);
    });
}
BENCHMARK(ShotOfTheHero)->Iterations(100)->Unit(benchmark::kMicrosecond);

void ShotOfABot(benchmark::State& state) {
    const Trial trial;
    const auto bot = GameplayController::AllyPlayers.at(0);
    MeasureShots(state, [&] {
        bot->CurrentWeapon->Ammo = 20;
        bot->CurrentWeapon->ShootBot(0, {0, 1, 0});
    });
}
BENCHMARK(ShotOfABot)->Iterations(100)->Unit(benchmark::kMicrosecond);

}  // namespace
