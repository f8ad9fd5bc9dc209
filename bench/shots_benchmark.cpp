// Run it in the folder of the project: it plays the trial.
#include "bench/allocations.h"
#include "engine/application.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay.h"
#include "game/player/local_player_controller.h"
#include "game/player/local_player_weapons.h"
#include "tests/whole_match.h"

namespace {

constexpr float frame = 1 / 60.f;

// Each shot flies to its end before the next one.
template <class Shot>
void MeasureShots(benchmark::State& state, Shot shoot) {
    const auto fly = [](int frames = 45) {
        while (frames--) Application::RunFrame(frame);
    };
    RemoteConfigManager::Config->MTNTM = 1e6f;  // who only shoots is sent away otherwise
    fly(300);                                   // until all are in the match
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
    const WholeMatch match(ClassType::Gunner, 1);
    MeasureShots(state, [&] {
        const auto& hero = Gameplay::Current->LocalPlayer;
        hero->CurrentWeapon->IsReloading = false;
        hero->CurrentWeapon->Ammo = 20;
        hero->object->Get<LocalPlayerWeapons>()->Shoot(false);
    });
}
BENCHMARK(ShotOfTheHero)->Iterations(100)->Unit(benchmark::kMicrosecond);

void ShotOfABot(benchmark::State& state) {
    const WholeMatch match(ClassType::Gunner, 1);
    MeasureShots(state, [&] {
        const auto& bot = Gameplay::Current->AllyPlayers.at(0);
        bot->CurrentWeapon->Ammo = 20;
        bot->CurrentWeapon->ShootBot(0, {0, 1, 0});
    });
}
BENCHMARK(ShotOfABot)->Iterations(100)->Unit(benchmark::kMicrosecond);

}  // namespace
