/*
 * Times turning a large inventory reply into JSON and reading it back. Both benchmarks share the
 * 300 items of FullInventory. Reading gets the text that ToJson makes of them, so the two cover
 * the same data in opposite directions.
 */
#include <benchmark/benchmark.h>

#include "engine/data/json.h"
#include "game/data/inventory_records.h"

namespace {

// The largest reply: everything that a player can own.
const InventoryReply& FullInventory() {
    // A static local: the lambda fills the reply on the first call, and later calls return the
    // same one.
    static const auto inventory = [] {
        InventoryReply reply;
        for (int i = 0; i < 300; ++i) {
            auto& item = *reply.Items.emplace_back(Share<ItemRecord>());
            // Above the range of a signed 32-bit number, so the field has to be wider or unsigned.
            item.PIID = 4'000'000'000 + i;
            item.SIID = item.ResourceAssetId = 1000 + i;
            item.RES = std::to_string(item.SIID);
            item.IT = 2;
            item.IST = i % 16;
            item.G = i % 5 + 1;
            item.SEQ = i;
            item.DUR = 87;
            item.CD = 1.9f;
            item.FS = 0.11f;
            item.DM = 62;
            item.CDM = 1.5f;
            item.SS = 0.8f;
            item.RS = 12.5f;
            item.RP = "DN=4.5;CR=3";
            item.PLU = "HP=40;armor=12";
            item.ED = "2026-05-01 12:00:00";
        }
        return reply;
    }();
    return inventory;
}

void WriteFullInventory(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(ToJson(FullInventory()));
}
BENCHMARK(WriteFullInventory)->Unit(benchmark::kMicrosecond);

void ReadFullInventory(benchmark::State& state) {
    const auto text = ToJson(FullInventory());
    for (auto _ : state) benchmark::DoNotOptimize(FromJson<InventoryReply>(text));
    state.counters["bytes"] = static_cast<double>(text.size());
}
BENCHMARK(ReadFullInventory)->Unit(benchmark::kMicrosecond);

}  // namespace
