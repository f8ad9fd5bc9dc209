/*
 * Runs Countdown in the coroutines of a test component and compares the texts seen with those due
 * after known frame times. Clock appends to a string, the tests move time with RunFrames or
 * Time::Skip, and TakeSeen hands the string over and empties it, so a check covers only what came
 * since the last one.
 */
#include "game/core/countdown.h"

#include "engine/time/routine.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "tests/world_test.h"

namespace {

class Clock : public Component {
public:
    Routine CountSeconds(TimeSpan left) {
        Countdown countdown(left);
        for (; countdown.Left() > TimeSpan(); co_await countdown.NextSecond())
            seen += countdown.Left().ToString("hh:mm:ss ");
        seen += "end";
    }
    Routine CountChanges(TimeSpan left) {
        Countdown countdown(left);
        for (; countdown.Left() > TimeSpan(); co_await countdown.NextChange())
            seen += CommonUtils::FormatTimeLeft(countdown.Left(), false) + ";";
        seen += "end";
    }

    std::string seen;
};

}  // namespace

COMPONENT(Clock)

class CountdownTest : public WorldTest {
protected:
    std::string TakeSeen() { return std::exchange(clock->seen, {}); }

    Ref<Clock> clock = Object::Create("Clock")->Add<Clock>();
};

TEST_F(CountdownTest, ShowsEverySecondOnceWhateverTheFrames) {
    clock->CountSeconds(TimeSpan::FromSeconds(40.05));
    // 901 frames of 0.03 s make 27.03 s, which leaves 13.02 s of 40.05: the texts 40 to 13 are
    // due, 12 is not.
    RunFrames(901, 0.03f);
    std::string expected;
    for (int left = 40; left >= 13; --left) expected += TimeSpan::FromSeconds(left).ToString("hh:mm:ss ");
    EXPECT_EQ(TakeSeen(), expected);
}

TEST_F(CountdownTest, IsRightAfterThePhoneSlept) {
    clock->CountSeconds(TimeSpan::FromSeconds(7200.5));
    Time::Skip(3600);
    RunFrames(1, 0.1f);
    EXPECT_EQ(TakeSeen(), "02:00:00 01:00:00 ");
    Time::Skip(9999);
    RunFrames(1, 0.1f);
    EXPECT_EQ(TakeSeen(), "end");
}

TEST_F(CountdownTest, ChangesOnWholeUnits) {
    clock->CountChanges(TimeSpan::FromSeconds(86400 + 3600 + 1800));
    EXPECT_EQ(TakeSeen(), "1d 1h;");
    // 25 h 30 min less 1800 s is exactly 25 h; the loop wakes there although the text reads the
    // same.
    RunFrames(18, 100);
    EXPECT_EQ(TakeSeen(), "1d 1h;");
    // The extra 0.001 s a frame adds up to 0.036 s, just past the hour.
    RunFrames(36, 100.001f);
    EXPECT_EQ(TakeSeen(), "1d;");
    RunFrames(36, 100);
    EXPECT_EQ(TakeSeen(), " 23h;");
    RunFrames(1, 60);
    EXPECT_EQ(TakeSeen(), " 22h 59m;");
}
