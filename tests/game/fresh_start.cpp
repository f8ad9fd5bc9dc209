/*
 * Puts static state of the game back before a test starts, so that no test depends on those that
 * ran earlier. A listener, registered during static initialization, does this for the whole test
 * program. GoogleTest calls it before it builds the fixture, so what a fixture's constructor sets
 * up stays in place.
 */
#include <gtest/gtest.h>

#include "game/core/addressable_manager.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/session_data.h"
#include "game/core/user_setting_manager.h"
#include "game/data/game_data.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay.h"
#include "game/rewards/gift_code_popup.h"
#include "game/startup/game_manager.h"
#include "game/startup/login_panel.h"

namespace {

/// Each test begins as the program does: without a player, servers, settings, tables and a match.
class FreshStart : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        SessionData::PlayerData = nullptr;
        SessionData::ServerDomainUrl.clear();
        SessionData::AssetBaseUrl.clear();
        SessionData::ConfigServerUrl.clear();
        LoginPanel::IsOpen = false;
        GiftCodePopup::failedAttempts = 0;
        SceneState::CurrentSceneType = SceneType::Loading;
        GameManager::MapIndex = -1;
        GameManager::CurrentGameMode = {};
        GameManager::MatchStartTime = {};
        SaveLoadData::Data = {};
        // A new object rather than cleared fields: a pointer kept from an earlier test cannot
        // alter the current settings.
        UserSettingManager::Current = Share<UserSettingData>();
        RemoteConfigManager::Config = Share<RCD>();
        // The assignment runs from right to left and gives the three load states the same value.
        GameManager::GameDataLoadState = GameData::IsInitialized = LocalizeSystem::LoadState =
            DataLoadState::None;
        GameData::LoadGameplayDataState = GameData::LoadGameplayDataState_NotLoad;
        GameData::ItemIconDatas.clear();
        GameData::SkillData.clear();
        AddressableManager::ReleaseAllAssets();
        Gameplay::Current = Share<Gameplay>();
    }
};

// The constant exists for its initializer, which registers the listener before main begins.
const bool isListening = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new FreshStart);  // which deletes it
    return true;
}();

}  // namespace
