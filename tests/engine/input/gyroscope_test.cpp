/*
 * Feeds key events to the gyroscope and checks that arrow keys give a turning rate, but not before
 * it is switched on.
 */
#include "engine/input/gyroscope.h"

#include "engine/input/key.h"
#include "engine/input/raw_event.h"
#include "tests/world_test.h"

using GyroscopeTest = WorldTest;

TEST_F(GyroscopeTest, ArrowKeysTurnAMachineWithoutSensor) {
    const auto press = [](RawEvent::Kind kind, int key) {
        rawEvents.push_back({.kind = kind, .key = key});
        RunFrames(1);
    };
    press(RawEvent::Kind::KeyDown, Key::Left);
    EXPECT_EQ(Gyroscope::Rate(), Vec3()) << "it is off";
    Gyroscope::SetOn(true);
    // Left is still held from before, so now both axes turn.
    press(RawEvent::Kind::KeyDown, Key::Up);
    EXPECT_GT(Gyroscope::Rate().x, 0);
    EXPECT_GT(Gyroscope::UnbiasedRate().y, 0);
    press(RawEvent::Kind::KeyUp, Key::Left);
    press(RawEvent::Kind::KeyUp, Key::Up);
    EXPECT_EQ(Gyroscope::Rate(), Vec3());
    // The switch belongs to no object of this test, so it is put back by hand.
    Gyroscope::SetOn(false);
}
