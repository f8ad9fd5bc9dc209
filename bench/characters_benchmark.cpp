/*
 * Measures what one frame costs the processor, for ten dressed characters in a scene and for four
 * screens of the lobby. Each benchmark opens an offscreen window, builds its scene, runs 60 frames
 * so that loading can settle, and then calls Gpu::Stub before the timed loop. FrameOf leaves the
 * opening of its panel to Open, which has a longer path for the item panel. Scene, assets and
 * window are given up at the end, because the benchmarks run one after another in the same
 * process.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "bench/daylight.h"
#include "bench/lobby.h"
#include "engine/application.h"
#include "engine/canvas/rect_transform.h"
#include "engine/content/scene.h"
#include "engine/draw/mesh_renderer.h"
#include "engine/draw/window.h"
#include "engine/object/scene_file.h"
#include "engine/object/world.h"
#include "game/characters/change_character_panel.h"
#include "game/characters/character_information_panel.h"
#include "game/characters/weapon_skins/weapon_skin_manager.h"
#include "game/core/addressable_manager.h"
#include "game/core/save_load_data.h"
#include "game/core/user_setting_manager.h"
#include "game/data/game_data.h"
#include "game/inventory/item_information_panel.h"
#include "game/lobby/lobby_panel.h"
#include "game/net/network_manager.h"
#include "game/player/player_avatar_controller.h"
#include "game/startup/reconnect_popup.h"
#include "game/ui/tab_group.h"
#include "game/ui/ui_manager.h"

namespace {

// Runs no frame itself; the 60 frames that FrameOf runs afterwards give the panel time to appear.
template <class Panel>
void Open() {
    UiManager::Instance->ShowPopup<Panel>();
}

/// As far as the colours of a new skin.
template <>
void Open<ItemInformationPanel>() {
    UserSettingManager::Current->IsTutorialWpSkin = true;
    const auto weapon = Share<ItemRecord>(ItemRecord(3, 2, 3, 1, 2, 1, "3"));
    weapon->G = 2;  // else nobody can paint it
    weapon->IsGetSecondaryInformation = true;
    NetworkManager::PlayerData->InventoryItemDatas[InventoryTab::Weapons] =
        Share(std::vector<Shared<ItemRecord>>{weapon});
    NetworkManager::PlayerData->ST = {Share(SkinTextureRecord{.SSTID = 200001, .GR = 1, .QU = 2})};
    UiManager::Instance->ShowPopup<ItemInformationPanel>({.data = weapon});
    while (!UiManager::Instance->IsShowing<ItemInformationPanel>()) Application::RunFrame(0.02f);
    const auto panel = UiManager::Instance->GetPopup<ItemInformationPanel>();
    const auto tabs = panel->object->Find("Tabs")->Get<TabGroup>();
    while (!WeaponSkinManager::Instance) {  // once its model is there
        // Selecting is repeated each round, since Instance can still be null after a frame; the
        // steps below the loop dereference it.
        tabs->SelectTab(static_cast<int>(ItemInfoTab::Weapon_Skin), true);
        Application::RunFrame(0.02f);
    }
    WeaponSkinManager::Instance->Click_Create_WeaponSkin();
    Application::RunFrame(0.02f);
    WeaponSkinManager::Instance->textureSlots.front()->Click_Select();
}

// Ten characters with weapon, wings and rings. Only what the program does itself: the driver takes the calls
// and does nothing.
void FrameWith10DressedCharacters(benchmark::State& state) {
    // Must come before Window::Open, as SDL reads the variable when its video starts; the 1
    // replaces a value already set.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Window::Open("benchmark", 1280, 720);
    GameData::LoadAssets();
    AddEyeAndSun({0, 2, -10});
    for (int i = 0; i < 10; ++i) {
        const auto place = Object::Create("Place");
        // Ten places one unit apart around the middle: x runs from -4.5 to 4.5.
        place->SetLocalPosition({static_cast<float>(i) - 4.5f, 0, 0});
        BuildFromFile("avatars/Avatar.prefab", *place);
        place->GetBelow<PlayerAvatarController>()->LoadCharacter(MakeCharacter(i), {});
    }
    for (int i = 0; i < 60; ++i) Application::RunFrame(0.02f);
    // Goes into the report as a check on the scene: MakeCharacter gives each of the ten four
    // items, 40 records in all.
    state.counters["worn"] =
        static_cast<double>(World::Scene().GetAllBelow<CharacterItemInGameplay>().size());
    Gpu::Stub();
    for (auto _ : state) Application::RunFrame(0.02f);
    World::Empty(World::Scene());
    AddressableManager::ReleaseAllAssets();
    Window::Close();
}

/// Screens of the lobby, while nobody touches them.
template <class Panel>
void FrameOf(benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Window::Open("benchmark", 1920, 1080);
    EnterLobby();
    Open<Panel>();
    for (int i = 0; i < 60; ++i) Application::RunFrame(0.02f);
    // Without this check a panel that failed to open would give a fine time for an empty screen.
    if (!UiManager::Instance->IsShowing<Panel>()) state.SkipWithError("the screen does not open");
    state.counters["models"] = static_cast<double>(World::Scene().GetAllBelow<MeshRenderer>().size());
    Gpu::Stub();
    for (auto _ : state) Application::RunFrame(0.02f);
    LeaveLobby();
    Window::Close();
}

/// Other programs take time as well: of many runs the shortest one counts.
void MeasureLeast(benchmark::internal::Benchmark* measured) {
    measured->Unit(benchmark::kMicrosecond)->MeasureProcessCPUTime()->Repetitions(20)->MinTime(0.1);
    // Receives one time per repetition, so 20 values, and returns the smallest; the iterator is
    // dereferenced, which needs at least one value.
    measured->ComputeStatistics("least", [](const auto& runs) { return *std::ranges::min_element(runs); });
    measured->ReportAggregatesOnly();
}

}  // namespace

BENCHMARK(FrameWith10DressedCharacters)->Apply(MeasureLeast);
BENCHMARK(FrameOf<LobbyPanel>)->Apply(MeasureLeast);
BENCHMARK(FrameOf<ChangeCharacterPanel>)->Apply(MeasureLeast);
BENCHMARK(FrameOf<CharacterInformationPanel>)->Apply(MeasureLeast);
BENCHMARK(FrameOf<ItemInformationPanel>)->Apply(MeasureLeast);
