/*
 * Times the inventory, the shop and the gift screen for a player whose bag holds a chosen number
 * of weapons. FullBag sets up window, interface, session, player record and shop list, and its
 * destructor takes the scene down again; the benchmarks differ in what they leave inside the timed
 * part. Opening for the first time needs a new FullBag per iteration, built while the clock is
 * paused, whereas the others build one and repeat their step on it. A panel may need several
 * frames to open, so Open runs frames until it shows.
 */
#include <benchmark/benchmark.h>

#include "engine/application.h"
#include "engine/canvas/scroll_view.h"
#include "engine/content/scene.h"
#include "engine/draw/window.h"
#include "engine/object/scene_file.h"
#include "engine/object/world.h"
#include "game/core/addressable_manager.h"
#include "game/core/user_setting_manager.h"
#include "game/data/game_data.h"
#include "game/data/shop_records.h"
#include "game/inventory/inventory_panel.h"
#include "game/net/network_manager.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/shop/shop_panel.h"
#include "game/startup/reconnect_popup.h"
#include "game/ui/ui_manager.h"
#include "rules/catalogue.h"

namespace {

constexpr float frame = 1 / 60.f;

/// The lobby of somebody who has never thrown anything away. Only what the program does itself: the driver
/// takes the calls and does nothing.
class FullBag {
public:
    explicit FullBag(int itemCount) {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        Window::Open("benchmark", 1920, 1080);
        GameData::LoadAssets();
        Scene::Load("ui/Interface.prefab");
        Application::RunFrame(frame);
        Object::Create("Session")->Add<NetworkManager>();
        ReconnectPopup::IsReconnecting = true;  // there is no server to miss
        UserSettingManager::Current->IsTutorialInventoryDone = true;
        const auto player = NetworkManager::PlayerData = Share<CharacterRecord>(CharacterRecord(1));
        player->Initialize();
        player->AV->SAI = 100001;
        player->NumberInventorySlotActive[InventoryTab::Weapons] = itemCount;
        for (int i = 0; i < itemCount; ++i) {
            // The numbers repeat so that the items vary: i = 41 gives 41 % 40 + 1 = 2 as the first
            // number and 41 % 5 + 1 = 2 as the third.
            const auto item =
                Share<ItemRecord>(ItemRecord(i % 40 + 1, 2, i % 5 + 1, 1, 2, 1, std::to_string(i % 40 + 1)));
            // Counted from 1 and different for each item, though many share their other values.
            item->PIID = item->SEQ = item->LastSEQ = i + 1;
            item->DUR = i % 100;
            item->IsGetSecondaryInformation = true;
            player->InventoryItemDatas[InventoryTab::Weapons]->push_back(item);
        }
        BuildFromFile("lobby/Hero.prefab", World::Scene());  // the lobby shows him already
        // Goes through DispatchMessage as JSON, the way a reply of the server would, so the shop
        // has goods without a connection.
        NetworkManager::Instance->DispatchMessage(NetworkKey::ShopList,
                                                  ToJson(ShopListReply{.Items = Catalogue().shop}));
        for (int i = 0; i < 3; ++i) Application::RunFrame(frame);  // popups can be opened then
        Gpu::Stub();
    }
    ~FullBag() {
        // Popups close first, while the objects they belong to still exist; the assets go after
        // the objects that use them, and the window last.
        GamePopup::CloseAll(false);
        World::Empty(World::Scene());
        NetworkManager::PlayerData = nullptr;
        AddressableManager::ReleaseAllAssets();
        Window::Close();
    }

    template <class Panel = InventoryPanel>
    static void Open() {
        UiManager::Instance->ShowPopup<Panel>();
        while (!UiManager::Instance->IsShowing<Panel>()) Application::RunFrame(frame);
        Application::RunFrame(frame);  // now it is seen
    }
    static void Close() { UiManager::Instance->GetPopup<InventoryPanel>()->Hide(nullptr); }
};

// For the first time: its file is read and its cells are made.
template <class Panel>
void Opens(benchmark::State& state) {
    // The clock runs for the opening alone. The pauses cover the building of the bag and, through
    // reset, its destruction, which would otherwise happen at the end of the scope with the clock
    // on.
    for (auto _ : state) {
        state.PauseTiming();
        auto bag = std::make_unique<FullBag>(static_cast<int>(state.range(0)));
        state.ResumeTiming();
        FullBag::Open<Panel>();
        state.PauseTiming();
        bag.reset();
        state.ResumeTiming();
    }
}

void InventoryOpensAgain(benchmark::State& state) {
    const FullBag bag(static_cast<int>(state.range(0)));
    FullBag::Open();
    for (auto _ : state) {
        state.PauseTiming();
        FullBag::Close();
        state.ResumeTiming();
        FullBag::Open();
    }
}

void InventoryScrolls(benchmark::State& state) {
    const FullBag bag(static_cast<int>(state.range(0)));
    FullBag::Open();
    for (int i = 0; i < 60; ++i) Application::RunFrame(frame);  // the models of all weapons come
    const auto list =
        UiManager::Instance->GetPopup<InventoryPanel>()->object->Find("Things/List")->Get<ScrollView>();
    for (int count = 0; auto _ : state) {
        // Moves in steps of a hundredth from 0.01 to 0.99 and jumps to 0 at each hundredth frame,
        // so the same path repeats however many iterations run.
        list->SetPosition({0, static_cast<float>(++count % 100) / 100});
        Application::RunFrame(frame);
    }
}

// The best things there are: models that fly in, with their light and confetti.
void RewardsAreRevealed(benchmark::State& state) {
    const FullBag bag(1);
    const auto gun = NetworkManager::PlayerData->InventoryItemDatas[InventoryTab::Weapons]->front();
    gun->G = 5;
    UiManager::Instance->ShowPopup<ReceiveGiftPanel>({.data = ReceiveGiftData{.itemDatas = {gun}}});
    while (!UiManager::Instance->IsShowing<ReceiveGiftPanel>()) Application::RunFrame(frame);
    for (auto _ : state) Application::RunFrame(frame);
}

}  // namespace

BENCHMARK(Opens<InventoryPanel>)
    ->Name("InventoryOpens")
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->Arg(60)
    ->Arg(300)
    ->Iterations(10);
BENCHMARK(Opens<ShopPanel>)
    ->Name("ShopOpens")
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->Arg(60)
    ->Iterations(10);
BENCHMARK(InventoryOpensAgain)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Arg(300);
BENCHMARK(InventoryScrolls)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Arg(300);
// A fixed 240 frames of 1/60 second are four seconds of the reveal, so each run covers the same
// stretch of it.
BENCHMARK(RewardsAreRevealed)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(240);
