#include "engine/content/scene.h"
#include "game/core/game_event_hub.h"
#include "game/data/game_data.h"
#include "game/match/gameplay_controller.h"
#include "game/player/local_player_controller.h"
#include "game/startup/addressable_manager.h"
#include "game/startup/change_scene_manager.h"
#include "game/ui/game_popup.h"
#include "tests/world_test.h"

using TrialTest = WorldTest;

TEST_F(TrialTest, IsFoughtToTheEnd) {
    GameData::LoadGameplayDataState = GameData::LoadGameplayDataState_NotLoad;
    Scene::Load("scenes/Trial.scene");
    for (int i = 0; i < 900 && GameplayController::State != GameplayState::Playing; ++i) RunFrames(1, 0.02f);
    ASSERT_EQ(GameplayController::State, GameplayState::Playing);
    EXPECT_TRUE(NetworkManager::Instance->UseFakeServer);
    RunFrames(100, 0.02f);
    const auto hero = GameplayController::LocalPlayer;
    EXPECT_EQ(hero->LifeState, PlayerLifeState::Alive);
    EXPECT_NEAR(hero->object->Position().y, 0, 0.1f);

    for (int i = 0; i < 310 && GameplayController::State == GameplayState::Playing; ++i)
        RunFrames(60, 1 / 60.f);
    EXPECT_TRUE(NetworkManager::Instance->MatchResultRespondData);
    int kills = 0;
    for (const auto& [name, score] : GameplayController::PlayerScores) kills += score->K;
    EXPECT_GT(kills, 0);
    EXPECT_GE(GameplayController::TeamScore1 + GameplayController::TeamScore2, kills);  // falls count too

    World::Empty(World::Scene());
    GamePopup::CloseAll(false);
    AddressableManager::ReleaseAllAssets();
    GameEventHub::ClearAll();
    GameEventHub::ClearEvent(GameEvent::Start_Change_Scene);
    GameEventHub::ClearEvent(GameEvent::Change_Scene_Done);
    ChangeSceneManager::CurrentSceneType = SceneType::Loading;
    GameplayController::HasServer = true;
    NetworkManager::PlayerData = nullptr;
    TakeLoggedErrors();  // some templates of a match are still missing
}
