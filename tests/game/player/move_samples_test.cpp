/*
 * Adds two samples, takes them as one batch and compares its texts: samples are joined by "_", the
 * values within one by "&" and the parts of a vector by "/". Taking them leaves the collection
 * empty.
 */
#include "game/player/move_samples.h"

#include <gtest/gtest.h>

// Other devices read these texts.
TEST(MoveSamplesTest, JoinsWhatHasHappened) {
    MoveSamples samples;
    samples.Add({.position = {12.5f, 0.08f, -3.25f},
                 .facing = {0, 92.5f, 0},
                 .aimPoint = {1.2f, 1.5f, 8.3f},
                 .matchClock = 61.34f,
                 .team = 1,
                 .parts = "&0&False"});
    samples.Add({.position = {0.126f, -0.001f, 10},
                 .velocity = Vec3{0, 4.5f, 0},
                 .deaths = 2,
                 .team = 2,
                 .key = 4,
                 .parts = "&0.1/0/1&57"});
    const auto batch = samples.Take({1, 2, 3});
    // Numbers are rounded to two decimals without trailing zeros, so 0.126 becomes 0.13 and -0.001
    // becomes 0 rather than -0.
    EXPECT_EQ(batch.SP, "12.5/0.08/-3.25&61.34&0&1&0&0&False_0.13/0/10&0&2&2&4&0.1/0/1&57");
    EXPECT_EQ(batch.R, "0/92.5/0_0/0/0");
    // The first sample has no velocity, so nothing stands before its "&".
    EXPECT_EQ(batch.V, "&1.2/1.5/8.3_0/4.5/0&0/0/0");
    EXPECT_EQ(batch.P, (std::vector<double>{1, 2, 3}));
    EXPECT_TRUE(samples.IsEmpty());
}
