/*
 * Loads the data that the server holds for all players and hands out read-only references to it.
 * LoadTables has to run first: until then Tables, FindItem and ItemOf follow a null pointer. A
 * second call replaces the catalogue and so ends references taken from it.
 */
#include "server/tables.h"

#include "engine/data/content_file.h"
#include "engine/data/json.h"
#include "engine/data/record.h"
#include "engine/data/table.h"

static std::unique_ptr<const Catalogue> catalogue;
static std::vector<Shared<GiftCodeRow>> giftCodes;
static RCD settings;

RECORD(GiftCodeRow, Code, Kind, Units, IsForOne)

void LoadTables() {
    catalogue = std::make_unique<Catalogue>();
    // Both fields are worked out from IT and IST here; BannerPicture, for one, relies on them.
    for (const auto& [id, item] : catalogue->items) {
        item->MainItemType = static_cast<MainItemType>(item->IT);
        item->SubItemType = SubTypeOf(item->MainItemType, item->IST);
    }
    giftCodes = ReadTable<GiftCodeRow>("server/gift_codes.csv");
    settings = FromJson<RCD>(ReadContent("tables/remote_config.json"));
    GameData::LoadAssets();
    // ContentFile enciphers the same text for clients, so both sides work from equal tables.
    for (const auto& table : GameData::DownloadedTables) table.parse(PublishedTable(table.file));
    GameData::IsInitialized = DataLoadState::Success;
}

const Catalogue& Tables() { return *catalogue; }
const std::vector<Shared<GiftCodeRow>>& GiftCodes() { return giftCodes; }
const RCD& Settings() { return settings; }

const ItemRecord* FindItem(int kind) {
    const auto found = catalogue->items.find(kind);
    return found == catalogue->items.end() ? nullptr : found->second.get();
}

const ItemRecord& ItemOf(int kind) {
    const auto* item = FindItem(kind);
    if (!item) throw std::runtime_error("there is no item " + std::to_string(kind));
    return *item;
}
