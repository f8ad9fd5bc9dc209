/*
 * Checks how ChangeSceneManager orders scene changes, what it resets, saves or loads on the way,
 * and how it recovers when a scene cannot be loaded. The fixture loads the prefab with the manager
 * beside a session object that outlives scenes, and counts the Change_Scene_Done events. A test
 * usually prepares static game data, calls ChangeScene and runs frames until IsChangingScene is
 * false. Then it compares the state that is left.
 */
#include "game/startup/change_scene_manager.h"

#include "engine/content/scene.h"
#include "engine/crypto/crypto.h"
#include "engine/data/text.h"
#include "game/core/addressable_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/save_load_data.h"
#include "game/core/user_setting_data.h"
#include "game/data/game_data.h"
#include "game/net/network_manager.h"
#include "game/startup/content_download.h"
#include "game/startup/game_manager.h"
#include "game/ui/ui_manager.h"
#include "tests/temporary_content.h"
#include "tests/web_server.h"
#include "tests/world_test.h"

class ChangeSceneManagerTest : public WorldTest {
protected:
    ChangeSceneManagerTest() {
        GameData::SceneReferences = {{"Hall", "scenes/Greeting.scene"}, {"Ruin", "scenes/Ruin.scene"}};
        // The session has to be marked before the prefab is loaded, because loading a scene would
        // otherwise take the object away.
        Object::Create("session")->Add<NetworkManager>()->object->KeepAcrossScenes();
        Scene::Load("startup/SceneChanger.prefab");
        RunFrames(2);
        // The callback is bound to the manager's instance, so the prefab must be loaded before
        // this line.
        GameEventHub::Register(GameEvent::Change_Scene_Done, {manager(), [this] { ++done; }});
    }
    ~ChangeSceneManagerTest() override {
        GamePopup::CloseAll(false);
        // The callback holds a pointer to this fixture and must not be called once the fixture is
        // gone.
        GameEventHub::ClearEvent(GameEvent::Change_Scene_Done);
    }

    static Ref<ChangeSceneManager> manager() { return ChangeSceneManager::Instance; }
    void RunToTheEnd() {
        while (ChangeSceneManager::IsChangingScene) RunFrames(1);
    }

    int done = 0;
};

TEST_F(ChangeSceneManagerTest, OfSeveralChangesTheLastOneFollowsTheCurrentOne) {
    std::string seen;
    const auto see = [&](const char* name) { return Callback<>{manager(), [&seen, name] { seen += name; }}; };
    manager()->ChangeScene(
        {.sceneNames = {"Hall"}, .onSceneLoaded = see("a"), .onChangeSceneDone = see("b")});
    // This change waits behind the running one and is dropped when the next call takes its place,
    // so "c" is never seen. Two changes are carried out, which gives "abd" and two events.
    manager()->ChangeScene({.sceneNames = {"Hall"}, .onChangeSceneDone = see("c")});
    manager()->ChangeScene({.sceneNames = {"Hall"}, .onChangeSceneDone = see("d")});
    RunToTheEnd();
    EXPECT_EQ(seen, "abd");
    EXPECT_EQ(done, 2);
    EXPECT_FALSE(manager()->object->Find("Cover")->IsActive());
}

TEST_F(ChangeSceneManagerTest, AMatchThatBeginsWhileTheLobbyComesUpKeepsItsMap) {
    Scene::Add("startup/GameManager.prefab");
    RunFrames(2);
    manager()->ChangeScene({.sceneNames = {"Hall"}});
    // The index is set while the change to the lobby is still running. Its end must not reset the
    // index, because the change to the match is already waiting.
    GameManager::MapIndex = 3;
    manager()->ChangeScene({.target = SceneType::Gameplay, .sceneNames = {"Hall"}});
    RunToTheEnd();
    EXPECT_EQ(ChangeSceneManager::CurrentSceneType, SceneType::Gameplay);
    EXPECT_EQ(GameManager::MapIndex, 3);
    // No match is waiting this time, so coming back sets the index to -1.
    manager()->ChangeScene({.sceneNames = {"Hall"}});
    RunToTheEnd();
    EXPECT_EQ(GameManager::MapIndex, -1);
}

TEST_F(ChangeSceneManagerTest, OnlyWhoComesOutOfAMatchLeavesItsRoom) {
    const auto& session = NetworkManager::Instance;
    const std::pair<SceneType, int> cases[]{{SceneType::Loading, 7},  // he has just signed in
                                            {SceneType::Main_Menu, 7},
                                            {SceneType::Gameplay, 0},
                                            {SceneType::Scoreboard, 0}};
    for (const auto& [scene, match] : cases) {
        // The type of the scene being left is set by hand, which saves playing through a whole
        // match. The id 7 must survive the first two cases and become 0 in the others.
        ChangeSceneManager::CurrentSceneType = scene;
        session->MatchId = 7;
        manager()->ChangeScene({.sceneNames = {"Hall"}});
        RunToTheEnd();
        EXPECT_EQ(session->MatchId, match) << NameOf(scene);
    }
}

TEST_F(ChangeSceneManagerTest, WhatIsLoadedWhileTheSceneGoesDarkIsThereInTheNextOne) {
    const auto pistol = Share<ItemIconData>();
    pistol->PrefabReference = pistol->PreviewReference = "items/pistol.prefab";
    pistol->ResetLoadFlags();
    GameData::ItemIconDatas = {{5, pistol}};
    manager()->ChangeScene({.sceneNames = {"Hall"}});
    // The change has begun but not ended, so these loads start under the old scene and may be
    // overtaken by its end.
    pistol->LoadPrefab();
    pistol->LoadPreview(nullptr, false, {});
    RunToTheEnd();
    // The next scene asks again. It may find the assets kept or load them anew, but a flag left
    // from the first request must not stop it.
    pistol->LoadPrefab();
    pistol->LoadPreview(nullptr, false, {});
    RunFrames(5);
    EXPECT_TRUE(pistol->Prefab);
    EXPECT_TRUE(pistol->Preview);
    GameData::ReleaseItemAssets();
}

// All are dressed in the first frame of the match, which would be seen to wait for their looks.
TEST_F(ChangeSceneManagerTest, HeroesAreLoadedBeforeAMatchIsSeen) {
    constexpr auto hero = "items/pistol.prefab";
    GameData::AvatarDatas[7] = Share(AvatarData{.Id = 7, .AvatarPartReferences = {hero}});
    const auto player = Share<CharacterRecord>();
    player->AV = Share<AvatarRecord>();
    player->AV->SAI = 7;
    NetworkManager::Instance->PlayersInRoom["Ada"] = player;
    bool isThere = false;
    // Loading an asset that is already there gives a task that is not running. Called from
    // onSceneLoaded, this tells whether the hero was loaded before that moment.
    const auto look = [&] { isThere = !AddressableManager::LoadAssetAsync(hero).IsRunning(); };
    manager()->ChangeScene(
        {.target = SceneType::Gameplay, .sceneNames = {"Hall"}, .onSceneLoaded = {manager(), look}});
    RunToTheEnd();
    EXPECT_TRUE(isThere);
}

TEST_F(ChangeSceneManagerTest, WhoHasLearnedSomethingInAMatchKnowsItAlsoAfterTheProgramHasCrashed) {
    SaveLoadData::Data.SettingOfCharacter[7] = Share(UserSettingData{.CountFinishMatch = 1});
    manager()->ChangeScene({.sceneNames = {"Hall"}});
    RunToTheEnd();
    // Reading the saved data back replaces what is in memory, as a new start of the program would.
    // The count of 1 is found only if the scene change has saved it.
    SaveLoadData::Load();
    const auto& settings = SaveLoadData::Data.SettingOfCharacter;
    ASSERT_TRUE(settings.contains(7));
    EXPECT_EQ(settings.at(7)->CountFinishMatch, 1);
}

TEST_F(ChangeSceneManagerTest, AMissingSceneLeadsBackToTheStart) {
    // "Ruin" has an entry in SceneReferences and "Nowhere" has none. Both end the same way: a log
    // that reaches try 4, the Loading scene type and a hidden cover.
    for (const auto* name : {"Ruin", "Nowhere"}) {
        manager()->ChangeScene({.sceneNames = {name}});
        RunToTheEnd();
        const auto errors = TakeLoggedErrors();
        EXPECT_NE(errors.find(std::string("Load scene: ") + name + " try: 4"), errors.npos) << errors;
        EXPECT_EQ(ChangeSceneManager::CurrentSceneType, SceneType::Loading);
        EXPECT_FALSE(manager()->object->Find("Cover")->IsActive());
    }
    // A failed change does not raise the event, so those who wait for it are not told that a scene
    // is ready.
    EXPECT_EQ(done, 0);
}

TEST_F(ChangeSceneManagerTest, AMatchFirstLoadsTheMapsThatTheDeviceLacks) {
    // Both sounds are read before the temporary content is made and then written into it, so that
    // they are still found there.
    const auto fanfare = ReadContent("sounds/match_found.ogg"), mix = ReadContent("sounds/mixer.json");
    const TemporaryContent content;
    const auto modes = std::exchange(GameData::GameModeDatas, {});  // their pictures are not in it
    content.Write("sounds/match_found.ogg", fanfare);
    content.Write("sounds/mixer.json", mix);
    content.Write("scenes/Empty.scene", "Nothing:\n");
    const std::string map = "Yard:\n    position = 1 2 3\n";
    WebServer host;
    content.Write("maps/Yard.scene", std::string(map.size(), ' '));  // an old one that is as long
    // The version is the first four bytes of the MD5 hash, written as eight hex digits. As the old
    // map has the right length of 27 bytes, only this can show that it is outdated.
    const auto version = ToHex(Md5(map).substr(0, 4));
    // Each line of the list holds a size, a version and a path. The last two name a file outside
    // maps, one of them by way of "..", and their size of 5 differs from the 9 bytes on the
    // device.
    auto list = Join(std::to_string(map.size()), " ", version, " maps/Yard.scene\n",
                     "5 0 scenes/Empty.scene\n5 0 maps/../scenes/Empty.scene\n");
    for (const std::string name : {"a", "b", "c", "d", "e", "f"}) {
        host.Put("/maps/" + name, name);
        list += Join("1 ", ToHex(Md5(name).substr(0, 4)), " maps/", name, "\n");
    }
    host.Put("/labels/maps.txt", list);
    host.Put("/maps/Yard.scene", "<html>");  // a hotel wants a password first
    for (const std::string path : {"/scenes/Empty.scene", "/maps/../scenes/Empty.scene"})
        host.Put(path, "Trap:");  // a host may send maps only
    NetworkManager::AssetBaseUrl = host.Address();
    GameData::SceneReferences = {{"Yard", "maps/Yard.scene"}};
    UiManager::isReady = true;  // there is none
    const auto fetching = ContentDownload::Complete(*manager(), {"maps"});
    while (fetching.IsRunning()) RunFrames(1);
    // The page that came instead of the map has 6 bytes and not 27, so the download as a whole
    // reports failure.
    EXPECT_FALSE(*fetching.Result());
    host.Put("/maps/Yard.scene", map);
    // Now that the host has the right map, the change to a match fetches it without a separate
    // call to Complete.
    manager()->ChangeScene({.target = SceneType::Gameplay, .sceneNames = {"Yard"}});
    RunToTheEnd();
    EXPECT_EQ(done, 1);
    EXPECT_TRUE(World::Scene().Find("Yard"));
    for (const std::string name : {"a", "b", "c", "d", "e", "f"})
        EXPECT_EQ(ReadContent("maps/" + name), name);
    // The host offered "Trap:" under both paths, yet the file on the device keeps its content.
    EXPECT_EQ(ReadContent("scenes/Empty.scene"), "Nothing:\n");
    UiManager::isReady = false;
    GameData::GameModeDatas = modes;
}
