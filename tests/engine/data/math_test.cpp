/*
 * Checks rotations, angles, smoothed movement and random numbers by the properties they must keep,
 * mostly with tolerances because the results are floats. Forward is +z and up is +y throughout.
 */
#include "engine/data/math.h"

#include <gtest/gtest.h>

#include "engine/data/random.h"

namespace {
void ExpectNear(Vec3 a, Vec3 b) { EXPECT_LT(Length(a - b), 0.001f) << a.x << " " << a.y << " " << a.z; }
}  // namespace

TEST(Math, LooksEveryWay) {
    // Straight up and straight down are among them because there the usual up direction is
    // parallel to the way and gives no side to turn around.
    for (const Vec3 way :
         {Vec3{0, 0, 1}, {0, 0, -1}, {1, 0, 0}, {-3, 2, -5}, {0, 1, 0}, {0, -2, 0}, {0.1f, -9, 0}}) {
        const Quat rotation = Look(way);
        ExpectNear(rotation * Vec3{0, 0, 1}, Unit(way));
        EXPECT_GE((rotation * Vec3{0, 1, 0}).y, -0.001f);  // never upside down
    }
    EXPECT_EQ(Look({}), Quat());
    ExpectNear(Turn({0, 1, 0}, 90) * Vec3{0, 0, 1}, {1, 0, 0});
}

TEST(Math, TurnsTheShortWay) {
    // From 350 to 10 is 20 degrees through zero, not 340 back.
    EXPECT_NEAR(TurnBetween(350, 10), 20, 1e-3);
    EXPECT_NEAR(TurnBetween(10, 350), -20, 1e-3);
    EXPECT_NEAR(TurnBetween(Vec3{0, 0, 1}, Vec3{1, 0, 0}, Vec3{0, 1, 0}), 90, 1e-3);
    EXPECT_NEAR(TurnBetween(Vec3{0, 0, 1}, Vec3{-1, 0, 0}, Vec3{0, 1, 0}), -90, 1e-3);
}

TEST(Math, FollowsWithoutSwingingPast) {
    for (const float frame : {0.005f, 0.0333f, 0.3f, 5.f}) {
        // The starting speed would carry it past 10 if it were not slowed down. The frame of 5
        // seconds is longer than the whole loop, so that run is a single step.
        float at = 0, velocity = 30;
        for (float time = 0; time < 3; time += frame) {
            at = Follow(at, 10, velocity, 0.3f, frame);
            ASSERT_LE(at, 10);
        }
        EXPECT_NEAR(at, 10, 0.05f);
    }
}

TEST(Math, ChanceStaysInItsRange) {
    float lowest = 1, highest = 0;
    for (int i = 0; i < 10000; ++i) {
        const float noise = Noise(i * 0.137f, i * 0.071f - 300);
        lowest = std::min(lowest, noise), highest = std::max(highest, noise);
        ASSERT_LE(Length(Vec3{Random::InUnitCircle().x, 0, 0}), 1);
        const int number = Random::Between(2, 5);
        // The upper end is left out, except that an empty range such as 3 to 3 gives its lower
        // end.
        ASSERT_TRUE(number >= 2 && number < 5);
    }
    EXPECT_GE(lowest, 0);
    EXPECT_LT(lowest, 0.2f);
    EXPECT_LE(highest, 1);
    EXPECT_GT(highest, 0.8f);
    EXPECT_EQ(Random::Between(3, 3), 3);
}
