/*
 * Checks the arithmetic helpers of CommonUtils at their limits: the search for a band, scaling,
 * the launch of a projectile and the shuffle. Expected values are worked out by hand or, for the
 * launch, by following the flight to its end. The shuffle is judged by counting over many rounds.
 */
#include <gtest/gtest.h>

#include "game/common/common_utils.h"

TEST(CalculationsTest, FindTheBandOfAValue) {
    const std::vector<int> levels{0, 100, 300, 600};
    // The band is the index of the last level that is not above the value, so 99 is still in band
    // 0 and 100 opens band 1.
    for (const auto& [value, band] : {std::pair{0, 0}, {99, 0}, {100, 1}, {599, 2}, {600, 3}, {1000, 3}})
        EXPECT_EQ(CommonUtils::FindRangeIndex(levels, value, 0), band) << value;
    // Below the first level, or without levels, the third argument comes back.
    EXPECT_EQ(CommonUtils::FindRangeIndex({10, 20}, 5, -1), -1);
    EXPECT_EQ(CommonUtils::FindRangeIndex({}, 5, -1), -1);

    EXPECT_FLOAT_EQ(CommonUtils::ScaleToRange(1, 0, 0.3f), 0.15f);
    EXPECT_EQ(CommonUtils::ScaleToRange(3, 0, 0.3f), 0.3f);
    EXPECT_EQ(CommonUtils::ScaleToRange(-1, 0, 0.3f), 0);
}

TEST(CalculationsTest, ALaunchReachesItsTarget) {
    // With 45 * 30 / 50² = 0.54 as the sine of twice the angle, the flatter of the two arcs rises
    // at about 16.3 degrees.
    const auto flat = CommonUtils::SolveBallisticLaunch({}, {30, 0, 0}, 50, -45);
    EXPECT_NEAR(flat.velocity.x, 47.98f, 0.01f);
    EXPECT_NEAR(flat.velocity.y, 14.07f, 0.01f);
    EXPECT_NEAR(flat.flightTime, 0.625f, 0.001f);

    Vec3 velocity;
    for (const Vec3 target : {Vec3{10, 5, -20}, {-15, -30, 8}, {1, 12, 0}}) {
        const Vec3 start{1, 2, 3};
        ASSERT_TRUE(CommonUtils::TryGetBallisticVelocity(start, target, 60, velocity, -45));
        EXPECT_NEAR(Length(velocity), 60, 0.01f);
        const float time = CommonUtils::SolveBallisticLaunch(start, target, 60, -45).flightTime;
        const Vec3 arrival = start + velocity * time + Vec3{0, -45 * time * time / 2, 0};
        EXPECT_NEAR(Length(arrival - target), 0, 0.01f);
    }
    // Out of reach, straight above, without gravity
    for (const auto& [target, gravity] :
         {std::pair{Vec3{60, 0, 0}, -45.f}, {Vec3{0, 10, 0}, -45.f}, {Vec3{5, 0, 0}, 0.f}}) {
        // At this speed 2500 / 45, about 55.6, is the farthest level shot, so 60 is too far. A
        // failure must also overwrite the velocity left by the previous solution.
        EXPECT_FALSE(CommonUtils::TryGetBallisticVelocity({}, target, 50, velocity, gravity));
        EXPECT_EQ(velocity, Vec3());
    }
}

TEST(CalculationsTest, AShuffledListHoldsTheSame) {
    Random::engine.seed(1);
    std::vector<int> list{1, 2, 3, 4, 5};
    int firsts[6] = {};
    for (int i = 0; i < 5000; ++i) {
        CommonUtils::Shuffle(list);
        ++firsts[list[0]];
    }
    EXPECT_TRUE(std::ranges::is_permutation(list, std::vector{1, 2, 3, 4, 5}));
    // Each number should lead in a fifth of the 5000 rounds. The spread is about 28, so 150 leaves
    // ample room, and the fixed seed makes the counts repeatable.
    for (int i = 1; i <= 5; ++i) EXPECT_NEAR(firsts[i], 1000, 150) << i;
    std::vector<int> empty;
    CommonUtils::Shuffle(empty);
}
