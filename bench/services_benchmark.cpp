/*
 * Times small services of the engine and the game, and for the first three counts allocations as
 * well. Counting works because operator new is replaced for the whole program: it raises
 * allocations, which Measure sets to 0 after one untimed step and reports as a total over the
 * timed ones. The hub, the pool and the saved record are shared, so the benchmarks that fill them
 * reset them before they return.
 */
#include <cstdlib>
#include <new>

#include "bench/allocations.h"
#include "engine/data/content_file.h"
#include "engine/data/format.h"
#include "engine/object/world.h"
#include "engine/storage/preferences.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/pool_manager.h"
#include "game/core/save_load_data.h"
#include "game/texts/confirm_popup.h"
#include "tests/temporary_folder.h"

long allocations = 0;

// Counts whoever allocates, not just the step being measured. The memory comes from malloc, so
// both forms of delete must hand it to free.
[[gnu::noinline]] void* operator new(std::size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

class HubHearer : public Component {
public:
    void Hear() { ++calls; }
    int calls = 0;
};
COMPONENT(HubHearer)

namespace {

void HubEventTo100Listeners(benchmark::State& state) {
    for (int i = 0; i < 100; ++i) {
        GameEventHub::Register(GameEvent::Gameplay_Over,
                               {Object::Create("hearer")->Add<HubHearer>(), &HubHearer::Hear});
    }
    Measure(state, [] { GameEventHub::Trigger(GameEvent::Gameplay_Over); });
    // The hub holds handlers into the hearers, so it is cleared before the objects go.
    GameEventHub::ClearAll();
    World::Empty(World::Scene());
}
BENCHMARK(HubEventTo100Listeners);

void TextLookedUpAndFormatted(benchmark::State& state) {
    // Lives outside the step, so its memory can be reused from one round to the next.
    std::string label;
    Measure(state, [&] {
        FormatInto(label, LocalizeSystem::GetText(StringKey::Confirm_repair_items), 12, "1,500");
        benchmark::DoNotOptimize(label);
    });
}
BENCHMARK(TextLookedUpAndFormatted);

void PooledObjectTakenAndReturned(benchmark::State& state) {
    const auto effect = Object::Create("effect");
    Measure(state, [&] {
        const auto taken = PoolManager::Get(effect);
        if (taken->name != effect->name) taken->name = effect->name;
        taken->SetActive(true);
        PoolManager::Return(taken);
    });
    PoolManager::Reset();
    World::Empty(World::Scene());
}
BENCHMARK(PooledObjectTakenAndReturned);

// With a whole account and all sheets of texts, down to the disk.
void SaveRecordWritten(benchmark::State& state) {
    const TemporaryFolder folder;
    Preferences::Open(folder.path);
    for (const auto* sheet : {"start", "interface", "items"})
        SaveLoadData::Data.LocalizeTextDatas.push_back(ReadContent(Format("Localized/{0}.txt", sheet)));
    for (int i = 0; i < 5; ++i) SaveLoadData::Data.SettingOfCharacter[i] = Share<UserSettingData>();
    for (auto _ : state) SaveLoadData::Save();
    Preferences::Open("");
    // The record belongs to the whole program; without this its sheets and settings would stay for
    // whatever runs next.
    SaveLoadData::Data = {};
}
BENCHMARK(SaveRecordWritten)->Unit(benchmark::kMillisecond);

void SheetsRead(benchmark::State& state) {
    for (auto _ : state) LocalizeSystem::ReadContentSheets();
}
BENCHMARK(SheetsRead)->Unit(benchmark::kMillisecond);

}  // namespace
