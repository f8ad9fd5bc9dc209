#include <benchmark/benchmark.h>

#include <algorithm>

#include "engine/application.h"
#include "engine/draw/camera.h"
#include "engine/draw/sky.h"
#include "engine/draw/sun.h"
#include "engine/draw/window.h"
#include "engine/object/scene_file.h"
#include "engine/object/world.h"
#include "game/data/game_data.h"
#include "game/player/player_avatar_controller.h"
#include "game/startup/addressable_manager.h"

namespace {

Shared<Data2> MakeCharacter(int number) {
    const auto character = Share<Data2>();
    character->CID = static_cast<std::uint8_t>(number % 3 + 1);
    character->AV->SAI = 100001 + number % 6;
    for (const auto& [item, slot] : {std::pair{5 * number % 40 + 1, 1}, {61, 10}, {86, 11}, {86, 12}}) {
        const auto worn = Share<Data3>();
        worn->ResourceAssetId = item;
        worn->PK = slot;
        worn->IsWeapon = slot < 10;
        character->WE.push_back(worn);
    }
    return character;
}

// Ten characters with weapon, wings and rings. Only what the program does itself: the driver takes the calls
// and does nothing.
void FrameWith10DressedCharacters(benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Window::Open("benchmark", 1280, 720);
    GameData::LoadAssets();
    const auto eye = Object::Create("Eye");
    eye->SetLocalPosition({0, 2, -10});
    eye->Add<Camera>();
    const auto light = Object::Create("Sun");
    light->SetLocalRotation(FromAngles({45, 20, 0}));
    light->Add<Sun>();
    light->Add<Sky>();
    for (int i = 0; i < 10; ++i) {
        const auto place = Object::Create("Place");
        place->SetLocalPosition({static_cast<float>(i) - 4.5f, 0, 0});
        BuildFromFile("avatars/Avatar.prefab", *place);
        place->GetBelow<PlayerAvatarController>()->LoadCharacter(MakeCharacter(i), {});
    }
    for (int i = 0; i < 60; ++i) Application::RunFrame(0.02f);
    state.counters["worn"] =
        static_cast<double>(World::Scene().GetAllBelow<CharacterItemInGameplay>().size());
    Gpu::Stub();
    for (auto _ : state) Application::RunFrame(0.02f);
    World::Empty(World::Scene());
    AddressableManager::ReleaseAllAssets();
    Window::Close();
}

double Least(const std::vector<double>& runs) { return *std::ranges::min_element(runs); }

}  // namespace

BENCHMARK(FrameWith10DressedCharacters)
    ->Unit(benchmark::kMicrosecond)
    ->MeasureProcessCPUTime()
    ->Repetitions(20)
    ->MinTime(0.1)
    ->ComputeStatistics("least", Least)
    ->ReportAggregatesOnly();
