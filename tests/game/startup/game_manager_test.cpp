#include "game/startup/game_manager.h"

#include "engine/content/scene.h"
#include "engine/draw/window.h"
#include "tests/world_test.h"

class GameManagerTest : public WorldTest {
protected:
    GameManagerTest() {
        Scene::Load("startup/GameManager.prefab");
        RunFrames(2);
        overlay = GameManager::Instance->object->Find("Loading");
    }
    static void Show(bool show, float delay = 0, bool force = false) {
        GameManager::Instance->ShowLoading(show, delay, force);
    }
    Ref<Object> overlay;
};

TEST_F(GameManagerTest, TheOverlayStaysUntilItWasHiddenAsOftenAsShown) {
    Show(false);
    Show(true);
    Show(true);
    Show(false);
    EXPECT_TRUE(overlay->IsActive());
    Show(false);
    EXPECT_FALSE(overlay->IsActive());
    Show(true);
    Show(true);
    Show(true, 0, true);
    EXPECT_FALSE(overlay->IsActive());
}

TEST_F(GameManagerTest, AShortWaitShowsNothing) {
    const auto group = overlay->Get<CanvasGroup>();
    Show(true, 2);
    RunFrames(8);
    EXPECT_EQ(group->alpha, 0);
    Show(false);
    Show(true);
    RunFrames(10);
    EXPECT_EQ(group->alpha, 1);
}

TEST_F(GameManagerTest, ReportsThatMemoryIsLow) {
    Window::lowMemory();
    const auto report = TakeLoggedErrors();
    EXPECT_TRUE(report.starts_with("On Low Memory: Total Allocated Memory: ")) << report;
    EXPECT_EQ(report.find("Allocated Memory: 0 "), report.npos) << report;
}
