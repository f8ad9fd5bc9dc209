/*
 * Checks the two movements of a screen of prizes: entries that appear in turn, and a number that
 * runs up to its amount.
 */
#include "engine/canvas/canvas_group.h"
#include "game/ui/count_up.h"
#include "tests/engine/canvas/canvas_test.h"

class RewardsTest : public CanvasTest {};

TEST_F(RewardsTest, PopUpOneAfterTheOther) {
    Open(R"(
Interface:
    Canvas
    First:
        RectTransform
        CanvasGroup
        Entrance  scale = 0.3, seconds = 0.3, apart = 0.09
    Second:
        RectTransform
        CanvasGroup
        Entrance  scale = 0.3, seconds = 0.3, apart = 0.09
)");
    const auto first = Find("Interface/First")->object, second = Find("Interface/Second")->object;
    // A frame without time lets the entrances begin. The next one takes 0.08 seconds, just short
    // of the 0.09 between two entries, so only the first has started to show.
    RunFrames(1, 0);
    RunFrames(1, 0.08f);
    EXPECT_GT(first->Get<CanvasGroup>()->alpha, 0);
    EXPECT_EQ(second->Get<CanvasGroup>()->alpha, 0);
    RunFrames(5);
    EXPECT_EQ(second->Get<CanvasGroup>()->alpha, 1);
    EXPECT_EQ(second->LocalScale().x, 1);
}

TEST_F(RewardsTest, AnAmountCountsUpFromWhatIsShown) {
    Open(R"(
Interface:
    Canvas
    Amount:
        RectTransform
        Text
        CountUp  amount = 12345, format = "+{0}"
)");
    const auto amount = Find("Interface/Amount")->object->Get<CountUp>();
    const auto& text = amount->object->Get<Text>()->text;
    EXPECT_EQ(text, "+0");
    RunFrames(8);
    EXPECT_EQ(text, "+12,345");
    amount->SetAmount(12400);
    RunFrames(2);
    // These compare text and not numbers. That works because every value from 12,345 to 12,400 has
    // the same length and the same place for its comma.
    EXPECT_GT(text, "+12,345");
    EXPECT_LT(text, "+12,400");
    RunFrames(8);
    EXPECT_EQ(text, "+12,400");
}
