/*
 * Loads the game's tables at start and the prefabs for a match, and reports the end of both
 * through callbacks. The assets that come with the game are first, then the downloaded tables in
 * the order of DownloadedTables. initializedStep remembers how far that got, so Initialize can go
 * on after an error. The addresses come from the remote configuration, which must have been read
 * before. For a match, callers that come during a load wait in one event for its end.
 */
#include "game/data/game_data.h"

#include "engine/content/content.h"
#include "engine/crypto/crypto.h"
#include "engine/data/text.h"
#include "engine/net/http.h"
#include "game/common/cipher_utility.h"
#include "game/core/firebase_manager.h"
#include "game/core/session_data.h"
#include "game/data/deployment.h"
#include "game/data/item_look.h"
#include "game/data/remote_config_manager.h"

namespace {

std::size_t initializedStep = 1;  // what comes with the game is step 1, each table is another

std::vector<Task<HttpReply>> AskForTables(std::size_t first) {
    constexpr double patience = 10;
    std::vector<std::string> addresses;
    // at throws when LDGD has fewer lines than there are tables, and LoadMissingTables turns that
    // into the Error state.
    for (std::size_t i = first; i < GameData::DownloadedTables.size(); ++i)
        addresses.push_back(Join(SessionData::AssetBaseUrl, "/", RemoteConfigManager::Config->LDGD.at(i)));
    return Http::GetAll(addresses, patience);
}

void ReadTable(std::size_t index, const HttpReply& reply) {
    try {
        if (!reply.Succeeded()) throw std::runtime_error(reply.error);
        const auto& table = GameData::DownloadedTables[index];
        // encryptKey is the name under which Deployment keeps the key, not the key itself.
        table.parse(CipherUtility::Decrypt(FromBase64(reply.body), Deployment::Get().Key(table.encryptKey)));
    } catch (const std::exception& error) {
        // The catch drops the original exception, so its text is carried on behind the entry that
        // tells which table failed.
        throw std::runtime_error(Join(RemoteConfigManager::Config->LDGD[index], ": ", error.what()));
    }
}

Task<> LoadMissingTables(Callback<bool, int> done) {
    GameData::IsInitialized = DataLoadState::InProgress;
    try {
        if (initializedStep == 1) {
            GameData::LoadAssets();
            ++initializedStep;
        }
        co_await Until(Deployment::IsReachable);
        // Step 2 means that the assets are in and table 0 is next, hence the 2 taken off. If table
        // 3 fails the step stays at 5, and the next run asks for table 3 and those after it.
        const auto tables = AskForTables(initializedStep - 2);
        for (const auto& loading : tables) {
            const auto reply = co_await loading;
            ReadTable(initializedStep - 2, reply);
            // Counted after the parsing, so that an exception leaves the step at the table that
            // failed.
            ++initializedStep;
        }
        GameData::IsInitialized = DataLoadState::Success;
    } catch (const std::exception& error) {
        GameData::IsInitialized = DataLoadState::Error;
        FirebaseManager::LogError("Load game data", error.what());
    }
    // Called after a failure too. After success the step is the number of tables plus 2.
    done(GameData::IsInitialized == DataLoadState::Success, static_cast<int>(initializedStep));
}

// What a match needs beside the items of the players

struct MatchTemplate {
    std::string name;
    std::string address;
    // A reference to the field in GameData, so storing through an entry of this constant table
    // fills that field.
    Ref<Object>& loaded;
};
const MatchTemplate matchTemplates[] = {
    {"local player", "Gameplay/LocalPlayer.prefab", GameData::LocalPlayerPrefabLoaded},
    {"remote player", "Gameplay/RemotePlayer.prefab", GameData::RemotePlayerPrefabLoaded},
    {"bot", "Gameplay/Bot.prefab", GameData::BotPrefabLoaded},
    {"machine heal", "Gameplay/MachineHeal.prefab", GameData::MachineHealPrefabLoaded},
    {"snare", "Gameplay/Snare.prefab", GameData::SnarePrefabLoaded},
};

std::optional<Task<>> matchLoad;
Event<> loadGameplayDataCallback;

Task<bool> LoadItem(Shared<ItemIconData> look) {
    const auto loading = look->LoadPrefab();
    co_await loading;
    // The load also ends when it has failed, so the flag gives the answer and not the end of the
    // task.
    co_return look->IsLoadPrefabDone;
}

Task<bool> LoadTemplate(std::size_t index) {
    const auto& [name, address, loaded] = matchTemplates[index];
    const auto loading = Content::Load(address);  // it stays for the whole run
    loaded = co_await loading;
    if (!loaded) FirebaseManager::LogError("Load data", name + " prefab failed");
    co_return bool(loaded);
}

Task<> LoadForMatch() {
    GameData::LoadGameplayDataState = GameData::LoadGameplayDataState_Loading;
    std::vector<Task<bool>> loads;
    for (const auto& item : SessionData::PlayerData->WE) {
        const auto& look = ItemLook(item->ResourceAssetId);
        // What is loaded already is left out, so a new try after a failure asks for the rest
        // alone.
        if (look->HavePrefab && !look->IsLoadPrefabDone) loads.push_back(LoadItem(look));
    }
    for (std::size_t i = 0; i < std::size(matchTemplates); ++i) {
        if (!matchTemplates[i].loaded) loads.push_back(LoadTemplate(i));
    }
    bool areAllLoaded = true;
    for (const auto& load : loads) {
        // Awaited before the results are combined, so one failure does not keep the loop from
        // waiting for the other loads.
        const bool isLoaded = co_await load;
        areAllLoaded = areAllLoaded && isLoaded;
    }
    GameData::LoadGameplayDataState = areAllLoaded ? GameData::LoadGameplayDataState_LoadSuccess
                                                   : GameData::LoadGameplayDataState_LoadFailed;
    // The event is emptied before it is raised. A callback that asks for another load thus joins a
    // new event and is not lost with the old one.
    std::exchange(loadGameplayDataCallback, {})();
}

}  // namespace

void GameData::Initialize(Callback<bool, int> gameDataInitialized) {
    if (IsInitialized == DataLoadState::Success) return;
    LoadGameplayDataState = LoadGameplayDataState_NotLoad;
    // After an error the step is kept, so the tables read before are not asked for again.
    if (IsInitialized == DataLoadState::None) initializedStep = 1;
    LoadMissingTables(std::move(gameDataInitialized));
}

void GameData::LoadGameplayData(Callback<> onLoaded) {
    if (LoadGameplayDataState == LoadGameplayDataState_LoadSuccess) return onLoaded();
    loadGameplayDataCallback.Add(std::move(onLoaded));
    const bool isLoading = LoadGameplayDataState == LoadGameplayDataState_Loading;
    // The state is tested first because matchLoad is empty until the first load. During a running
    // load the caller has just joined the event above.
    if (!isLoading || !matchLoad->IsRunning()) matchLoad = LoadForMatch();
}

void GameData::ReleaseItemAssets() {
    for (const auto& [id, look] : ItemIconDatas) look->Release();
}
