#include "game/match/scoreboard_in_game_popup.h"

#include "engine/canvas/canvas.h"
#include "tests/game/ui/ui_test.h"
#include "tests/player.h"

class ScoreboardInGamePopupTest : public UiTest {};

TEST_F(ScoreboardInGamePopupTest, ATouchOnARowClosesItToo) {
    UiManager::Instance->ShowPopup<ScoreboardInGamePopup>();
    RunFrames(3);
    const auto row = Player::Find("ScoreboardInGamePopup/Blue/Row1");
    ASSERT_TRUE(row);
    EXPECT_EQ(Canvas::ControlAt(row->Get<RectTransform>()->ScreenRect().Center()),
              Player::Find("ScoreboardInGamePopup"));
}
