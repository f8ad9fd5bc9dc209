/*
 * Checks how bodies answer to a blast and to a joint, with small balls in a physics world.
 */
#include "engine/physics/body.h"

#include "engine/physics/joint.h"
#include "tests/engine/physics/physics_test.h"

class BodyTest : public PhysicsTest {
protected:
    static Ref<Body> AddBall(Vec3 position) {
        const auto ball = Add<SphereCollider>(position);
        ball->radius = 0.2f;
        ball->Reshape();
        const auto body = ball->object->Add<Body>();
        body->SetKinematic(false);
        return body;
    }
};

TEST_F(BodyTest, ABlastThrowsWhatIsNear) {
    const auto near = AddBall({1, 0, 0}), far = AddBall({-3, 0, 0}), beyond = AddBall({0, 0, 9});
    const auto held = AddBall({0, 0, 1});
    held->SetKinematic(true);
    // The blast is at the origin and reaches 5: near is 1 away, far 3, beyond 9, and held is 1
    // away but kinematic.
    for (const auto& body : {near, far, beyond, held}) body->Blast(300, {}, 5, 0.5f);
    EXPECT_GT(near->Velocity().x, 2);
    EXPECT_GT(near->Velocity().y, 1);
    EXPECT_LT(far->Velocity().x, -1);
    EXPECT_LT(Length(far->Velocity()), Length(near->Velocity()));
    EXPECT_EQ(beyond->Velocity(), Vec3());
    EXPECT_EQ(held->Velocity(), Vec3());
}

TEST_F(BodyTest, AJointHoldsWhatHangsOnIt) {
    const auto hook = AddBall({0, 5, 0}), weight = AddBall({0.5f, 5, 0});
    hook->freedom = {0, 0, 0};
    hook->object->Get<Collider>()->Reshape();
    weight->object->Get<SphereCollider>()->center = {0.5f, 0, 0};  // the joint is at the origin of its object
    // The centre's 0.5 makes up for the move, so the ball itself stays at x = 0.5 while its object
    // joins the hook.
    weight->object->SetPosition({0, 5, 0});
    const auto joint = weight->object->Add<Joint>();
    joint->to = hook;
    joint->swing = 100;
    weight->object->Get<Collider>()->Reshape();
    // In these 2 s a loose weight would fall far away from the hook.
    RunFrames(100, 0.02f);
    EXPECT_LT(Length(weight->object->Position() - hook->object->Position()), 0.1f);
    weight->object->Get<Collider>()->Reshape();  // a new shape hangs on it again
    RunFrames(50, 0.02f);
    EXPECT_LT(Length(weight->object->Position() - hook->object->Position()), 0.1f);
    joint->object->DestroyNow();
    // Frames go on with the hook still there and its joint gone.
    RunFrames(2, 0.02f);
}
