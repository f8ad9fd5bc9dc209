/*
 * Runs the loading of configuration and tables against a small web server in the same process. The
 * fixture enciphers the content, serves it and points the game at it; tests then change single
 * pages and load again. Configuration is loaded first and the tables afterwards, each by running
 * frames until an answer has come. The last test needs no server and feeds texts straight to
 * ReadConfig.
 */
#include <cstdlib>

#include "engine/crypto/crypto.h"
#include "engine/data/json.h"
#include "engine/storage/file.h"
#include "game/common/cipher_utility.h"
#include "game/core/firebase_manager.h"
#include "game/data/deployment.h"
#include "game/data/game_data.h"
#include "game/data/remote_config_manager.h"
#include "game/net/network_manager.h"
#include "tests/temporary_folder.h"
#include "tests/web_server.h"
#include "tests/world_test.h"

/// Start-up with a content host on this machine.
class ContentHostTest : public WorldTest {
protected:
    // The members below are already constructed here, so the folder exists and the server has its
    // address. The key of each table is simply its own file name, which makes every table
    // unreadable with the key of another.
    ContentHostTest() {
        Deployment deployment{.ServiceAddress = "http://127.0.0.1"};
        deployment.Keys["remoteConfigEncryptKey"] = "config";
        for (const auto& table : GameData::DownloadedTables) deployment.Keys[table.encryptKey] = table.file;
        const auto path = folder.path + "/deployment.json";
        ReplaceFile(path, ToJson(deployment, JsonForm::Full));
        // The game finds its deployment through this variable, so the file has to be written
        // before it is read.
        setenv("BOLTYARD_DEPLOYMENT", path.c_str(), 1);

        files["/remote_config.txt"] = Enciphered(ReadContent("tables/remote_config.json"), "config");
        files["/Localized/catalog.txt"] = ReadContent("Localized/catalog.txt");
        for (const auto& table : GameData::DownloadedTables) {
            // Enciphering uses the same keys that went into the deployment above; if the two drift
            // apart, no table can be read. The catalog gets one line for each table.
            files["/" + table.file] = Enciphered(PublishedTable(table.file), table.file);
            files["/Data/catalog.txt"] += table.file + "\n";
        }
        NetworkManager::AssetBaseUrl = web.Address();
        FirebaseManager::IsServerConfigReady = true;
    }
    // The variable and the flag belong to the whole process and would otherwise reach the tests
    // that run later.
    ~ContentHostTest() override {
        unsetenv("BOLTYARD_DEPLOYMENT");
        FirebaseManager::IsServerConfigReady = false;
    }

    static std::string Enciphered(const std::string& text, const std::string& key) {
        return ToBase64(CipherUtility::Encrypt(text, key));
    }

    void LoadConfig() {
        // Changes to files reach the server only through Replace, so each load begins by handing
        // over the current pages.
        web.Replace(files);
        manager->Initialize();
        while (RemoteConfigManager::LoadState == DataLoadState::InProgress) RunFrames(1);
    }
    /// The step that it came to; negative when it failed.
    int LoadTables() {
        web.Replace(files);
        // 0 means that no answer has come yet, which works because the steps reported at the end
        // are not 0. The callback writes to this local, and the loop keeps it alive until then.
        int result = 0;
        GameData::Initialize({manager, [&](bool isDone, int step) { result = isDone ? step : -step; }});
        while (result == 0) RunFrames(1);
        return result;
    }

    TemporaryFolder folder;
    WebServer::Pages files;
    WebServer web;
    const Ref<RemoteConfigManager> manager = Object::Create("Start")->Add<RemoteConfigManager>();
};

TEST_F(ContentHostTest, GivesTheGameItsConfigurationAndTables) {
    LoadConfig();
    ASSERT_EQ(RemoteConfigManager::LoadState, DataLoadState::Success);
    const auto& config = *RemoteConfigManager::Config;
    EXPECT_EQ(config.BLD.size(), 10u);
    EXPECT_EQ(config.LDGD.size(), 7u);
    EXPECT_EQ(RCD::ForWeapon(config.TLFCW, SubItemType::Bow), 150);
    // A weapon type that the list does not hold gives 0 instead of failing.
    EXPECT_EQ(RCD::ForWeapon(config.TLFCW, SubItemType::Gem_Red), 0);

    // 9 is the step that a complete load ends on.
    EXPECT_EQ(LoadTables(), 9);
    for (const auto& [id, look] : GameData::ClassDatas) {
        EXPECT_EQ(look->skillIds.size(), 5u);
        for (const int skill : look->skillIds) EXPECT_EQ(GameData::SkillData.at(skill)->LevelInfo.size(), 6u);
        for (const int weapon : look->weaponDefaultIds) EXPECT_TRUE(GameData::ItemIconDatas.contains(weapon));
        EXPECT_GT(GameData::VarnokRoadRewardDatas.at(id).size(), 10u);
    }
    EXPECT_EQ(GameData::ExpUpgradeItemDatas.size(), 4u);
}

TEST_F(ContentHostTest, ABrokenFileStopsTheStartAndIsAskedForAgain) {
    const auto good = files;
    const std::string table = "tables/experience_levels.csv";
    LoadConfig();
    // The third text is sound Base64 but enciphered with the key of the skills, so it only fails
    // once it is deciphered. All three have to stop at step 4 and name the table in the log.
    for (const std::string broken : {"", "not Base64!", good.at("/tables/skills.csv").c_str()}) {
        files["/" + table] = broken;
        EXPECT_EQ(LoadTables(), -4);
        EXPECT_NE(TakeLoggedErrors().find(table), std::string::npos);
    }
    // A failed load leaves nothing behind that keeps the next one from going through.
    files = good;
    EXPECT_EQ(LoadTables(), 9);

    // Each of the three files is needed, so leaving out any one gives an error with the host's
    // 404. The pages are restored before the next name has its turn.
    for (const auto* name : {"/remote_config.txt", "/Data/catalog.txt", "/Localized/catalog.txt"}) {
        files.erase(name);
        LoadConfig();
        EXPECT_EQ(RemoteConfigManager::LoadState, DataLoadState::Error);
        EXPECT_EQ(RemoteConfigManager::LastErrorResponseCode, 404);
        EXPECT_NE(TakeLoggedErrors(), "");
        files = good;
    }
    // This page is found but not enciphered. The code 200 tells that the request went well and the
    // content did not, and Config still holds usable values.
    files["/remote_config.txt"] = "{}";
    LoadConfig();
    EXPECT_EQ(RemoteConfigManager::LastErrorResponseCode, 200);
    EXPECT_EQ(RemoteConfigManager::Config->MTDSM, 30);
    EXPECT_NE(TakeLoggedErrors(), "");
}

TEST(RemoteConfig, KeepsItsValuesUnlessTheHostSendsOthers) {
    const auto config = RemoteConfigManager::ReadConfig(
        R"({"CRT":7,"IPSMWRS":"{\"SMG\":3,\"Sniper\":4}","BLD":[null,{"HT":1}]})", "");
    EXPECT_EQ(config->CRT, 7);
    EXPECT_EQ(config->DCRT, 2);
    EXPECT_EQ(config->AAD.size(), RCD().AAD.size());
    EXPECT_EQ(config->IPSMWR.size(), 2u);
    EXPECT_EQ(config->BLD[0].HPRD.size(), BotLevelData().HPRD.size());
    EXPECT_EQ(config->BLD[1].HT, 1);
    EXPECT_TRUE(RemoteConfigManager::ReadConfig("{}", "")->IPSMWR.empty());
    // Only the first value is sent; the other three are filled up from the defaults, so the list
    // keeps its length of four.
    EXPECT_EQ(RemoteConfigManager::ReadConfig(R"({"CFZR":[50]})", "")->CFZR,
              (std::vector<float>{50, -1, 15, 35}));  // an older host names fewer fields of view
    // The outer text is valid and only the inner one breaks off, which must still be refused.
    EXPECT_THROW(RemoteConfigManager::ReadConfig(R"({"IPSMWRS":"{"})", ""), std::exception);
}
