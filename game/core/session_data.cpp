/*
 * Holds the server addresses and converts between the servers' clock, Unix milliseconds and
 * DateTime. It also derives the fire stats of the current character's weapons.
 */
#include "game/core/session_data.h"

#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/time/time.h"
#include "game/core/app_state.h"
#include "game/core/firebase_manager.h"

OrderedMap<std::int64_t, WeaponFireStats> SessionData::WeaponFireStatsById;
OrderedMap<std::string, std::string> SessionData::hostTable;
const DateTime SessionData::unixEpoch(1970, 1, 1);

bool SessionData::UpdateServerDomain() {
    const auto& config = FirebaseManager::Config;
    // These three addresses are taken over even when the result is false, which speaks only of the
    // host table.
    ServerDomainUrl = config.ServerDomain1;
    AssetBaseUrl = Join(config.ServerAsset, "/", std::to_string(AppState::VersionCode));
    ConfigServerUrl = config.ServerConfig;
    if (config.ServerDomain2.empty()) return false;
    try {
        // Parsed into a local table first, so a text that cannot be read leaves the former
        // hostTable whole.
        OrderedMap<std::string, std::string> hosts;
        FromJson(config.ServerDomain2, hosts);
        hostTable = std::move(hosts);
        return true;
    } catch (const std::exception& error) {
        FirebaseManager::LogError("UpdateServerDomain serverDomain2", Join("error: ", error.what()));
        return false;
    }
}

DateTime SessionData::GetServerTime() { return unixEpoch + TimeSpan::FromSeconds(Time::ServerNow()); }

double SessionData::SecondsSince(DateTime moment) { return (GetServerTime() - moment).TotalSeconds(); }

float SessionData::SecondsSinceUnixMs(double milliseconds) {
    // The difference is taken in double and narrowed last; a float could not hold present Unix
    // times to the second.
    return static_cast<float>(SecondsSince(UnixMsToDateTime(milliseconds)));
}

DateTime SessionData::UnixMsToDateTime(double milliseconds) {
    return unixEpoch + TimeSpan::FromSeconds(milliseconds / 1000);
}

void SessionData::RebuildWeaponFireStats() {
    // A snapshot: it must be built again when PlayerData or its items change. Without a player it
    // stays empty.
    WeaponFireStatsById.clear();
    if (!PlayerData) return;
    for (const auto& item : PlayerData->WE) {
        if (item->MainItemType == MainItemType::Weapons)
            WeaponFireStatsById[item->PIID] = WeaponFireStats(*item);
    }
}
