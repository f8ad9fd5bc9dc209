#include "game/startup/change_scene_manager.h"

#include "engine/content/scene.h"
#include "game/core/game_event_hub.h"
#include "game/data/game_data.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"
#include "game/ui/game_popup.h"
#include "tests/world_test.h"

class ChangeSceneManagerTest : public WorldTest {
protected:
    ChangeSceneManagerTest() {
        GameData::SceneReferences = {{"Hall", "scenes/Greeting.scene"}, {"Ruin", "scenes/Ruin.scene"}};
        Object::Create("session")->Add<NetworkManager>()->object->KeepAcrossScenes();
        Scene::Load("startup/SceneChanger.prefab");
        RunFrames(2);
        GameEventHub::Register(GameEvent::Change_Scene_Done, {manager(), [this] { ++done; }});
    }
    ~ChangeSceneManagerTest() override {
        GamePopup::CloseAll(false);
        GameEventHub::ClearEvent(GameEvent::Change_Scene_Done);
        ChangeSceneManager::CurrentSceneType = SceneType::Loading;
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
    manager()->ChangeScene({.sceneNames = {"Hall"}, .onChangeSceneDone = see("c")});
    manager()->ChangeScene({.sceneNames = {"Hall"}, .onChangeSceneDone = see("d")});
    RunToTheEnd();
    EXPECT_EQ(seen, "abd");
    EXPECT_EQ(done, 2);
    EXPECT_FALSE(manager()->object->Find("Cover")->IsActive());
}

TEST_F(ChangeSceneManagerTest, AMissingSceneLeadsBackToTheStart) {
    for (const auto* name : {"Ruin", "Nowhere"}) {
        manager()->ChangeScene({.sceneNames = {name}});
        RunToTheEnd();
        const auto errors = TakeLoggedErrors();
        EXPECT_NE(errors.find(std::string("Load scene: ") + name + " try: 4"), errors.npos) << errors;
        EXPECT_EQ(ChangeSceneManager::CurrentSceneType, SceneType::Loading);
        EXPECT_FALSE(manager()->object->Find("Cover")->IsActive());
    }
    EXPECT_EQ(done, 0);
}
