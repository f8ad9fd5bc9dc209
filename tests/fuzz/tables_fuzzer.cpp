#include "engine/data/table.h"
#include "game/data/data3.h"
#include "game/data/game_data.h"
#include "tests/fuzz/fuzzer.h"

// As each table that the content host sends, as a table file, and as the bonuses of an item.
void Fuzz(const std::string& text) {
    static const bool prepared = (GameData::LoadAssets(), true);
    static_cast<void>(prepared);
    for (const auto& table : GameData::DownloadedTables) Try([&] { table.parse(text); });
    GameData::GetMedalIndex(500);
    GameData::GetVarnokRoadIndex(1, 500);
    GameData::RollCardRewardWin();

    WriteFuzzed("table.csv", text);
    Try([] { ReadTable<ItemRecord>("table.csv"); });

    ItemRecord item;
    item.OC = 30;
    item.RP = item.PLU = item.PAR = item.DT = text;
    item.UpdateData();
}
