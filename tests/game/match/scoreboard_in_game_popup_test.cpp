/*
 * Builds the popup of the scores from its prefab and checks that a touch in the middle of a row
 * reaches the popup itself.
 */
#include "engine/canvas/canvas.h"
#include "engine/object/scene_file.h"
#include "tests/game/ui/ui_test.h"

class ScoreboardInGamePopupTest : public UiTest {};

TEST_F(ScoreboardInGamePopupTest, ATouchOnARowClosesItToo) {
    BuildFromFile("Popups/ScoreboardInGamePopup.prefab", *popups);
    const auto popup = popups->Find("ScoreboardInGamePopup");
    popup->SetActive(true);
    RunFrames(3);
    const auto row = popup->Find("Blue/Row1")->Get<RectTransform>();
    EXPECT_EQ(Canvas::ControlAt(row->ScreenRect().Center()), popup);
}
