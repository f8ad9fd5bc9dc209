/*
 * Checks that a sleeve swings when its wearer moves, comes to rest, and ignores leaps and pauses.
 * Run moves the body at a steady speed frame by frame and returns how far the hand strayed from
 * where it was when the run began. The hand is read from the animator's current pose, after the
 * rig has had its say.
 */
#include "engine/animation/cloth_rig.h"

#include "engine/time/time.h"
#include "tests/world_test.h"

/// A sleeve that hangs from the shoulder.
class ClothRigTest : public WorldTest {
protected:
    ClothRigTest() {
        contentFolder = "tests/data";
        // Inactive until the model, the controller and the joints are set, so that nothing starts
        // half prepared.
        body->SetActive(false);
        animator = body->Add<ModelAnimator>();
        animator->model = "gunner.glb";
        animator->controller = "gunner.animator";
        Object::Create("Sleeve", body)->Add<ClothRig>()->joints = {"upper_arm.L", "forearm.L"};
        body->SetActive(true);
        RunFrames(60, 1 / 60.f);
    }

    Vec3 End() const {
        const auto& pose = *animator->CurrentPose();
        return pose[pose.skeleton.FindJoint("hand.L")].position;
    }
    /// The farthest that its end goes from there.
    float Run(Vec3 velocity, float seconds, int framesInASecond) {
        const Vec3 start = End();
        float farthest = 0;
        // One second at 60 frames makes 60 steps; a velocity of 5 then moves the body by 5/60 in
        // each.
        for (int i = 0; i < static_cast<int>(seconds * static_cast<float>(framesInASecond)); ++i) {
            body->SetPosition(body->Position() + velocity / static_cast<float>(framesInASecond));
            RunFrames(1, 1 / static_cast<float>(framesInASecond));
            farthest = std::max(farthest, Length(End() - start));
        }
        return farthest;
    }

    Ref<Object> body = Object::Create("Gunner");
    Ref<ModelAnimator> animator;
};

TEST_F(ClothRigTest, SwingsAlikeAtAnyRateAndComesToRest) {
    const Vec3 rest = End();
    const float swing = Run({0, 0, 5}, 1, 60);
    EXPECT_GT(swing, 0.1f);
    Run({}, 4, 60);
    // The body is five units further on by now, so the pose has to be measured from the body, not
    // from the world.
    EXPECT_LT(Length(End() - rest), 0.02f);
    EXPECT_LT(Run({}, 0.1f, 60), 0.005f);
    EXPECT_NEAR(Run({0, 0, 5}, 1, 20), swing, swing / 5);
}

TEST_F(ClothRigTest, LeapsAndPausesLeaveItAlone) {
    body->SetPosition({50, 3, 0});
    EXPECT_LT(Run({}, 0.5f, 60), 0.02f);
    Run({0, 0, 5}, 1, 60);
    Time::scale = 0;
    EXPECT_LT(Run({0, 0, 5}, 0.5f, 60), 0.01f);
    Time::scale = 1;
    // The body went 2.5 units during the pause. That way must not come back as a jolt once time
    // runs again.
    EXPECT_LT(Run({0, 0, 5}, 0.05f, 60), 0.05f);
}
