/*
 * Lets a figure of three jointed balls go limp, and checks that it falls, lies on the ground and
 * stands up again. The fixture builds a floor and a character whose parts bear the names of the
 * model's joints, and runs two frames so that the animation has posed them. SetLimp then hands the
 * parts to physics and back.
 */
#include "engine/animation/ragdoll.h"

#include "engine/physics/collider.h"
#include "engine/physics/joint.h"
#include "tests/world_test.h"

class RagdollTest : public WorldTest {
protected:
    RagdollTest() {
        contentFolder = "tests/data";
        const auto floor = Object::Create("floor")->Add<BoxCollider>();
        floor->size = {20, 1, 20};
        floor->Reshape();
        // One unit high and centred half a unit down, so the top of the floor is at height 0.
        floor->object->SetPosition({0, -0.5f, 0});

        body->SetActive(false);
        const auto animator = body->Add<ModelAnimator>();
        animator->model = "gunner.glb";
        animator->controller = "gunner.animator";
        ragdoll = Object::Create("Ragdoll", body)->Add<Ragdoll>();
        // The order matters: each call appends to the ragdoll's parts, and Head() takes the third.
        const auto hips = AddPart("hips"), chest = AddPart("chest"), head = AddPart("head");
        chest->object->Add<Joint>()->to = hips;
        head->object->Add<Joint>()->to = chest;
        // Has the name of a joint but no body, so physics never moves it directly.
        hat = Object::Create("hand.L", body);
        body->SetActive(true);
        RunFrames(2, 0.02f);
    }

    Ref<Body> AddPart(const char* joint) {
        const auto part = Object::Create(joint, body);
        part->Add<SphereCollider>()->radius = 0.12f;
        ragdoll->parts.push_back(part->Add<Body>());
        return ragdoll->parts.back();
    }
    Vec3 Head() const { return ragdoll->parts[2]->object->Position(); }

    Ref<Object> body = Object::Create("Gunner");
    Ref<Ragdoll> ragdoll;
    Ref<Object> hat;
};

TEST_F(RagdollTest, FallsAndStandsUpAgain) {
    const Vec3 standing = Head(), hand = hat->Position();
    ASSERT_GT(standing.y, 0.8f);

    ragdoll->SetLimp(true);
    for (const auto& part : ragdoll->parts) part->Blast(60, Head() - Vec3{0.5f, 0, 0}, 3);
    RunFrames(150, 0.02f);
    EXPECT_LT(Head().y, 0.4f);
    // A head that sank into the floor or fell through it would pass the check above.
    EXPECT_GT(Head().y, 0.05f);
    EXPECT_LT(hat->Position().y, hand.y - 0.2f);  // what no part leads hangs on the others

    ragdoll->SetLimp(false);
    RunFrames(50, 0.02f);
    EXPECT_NEAR(Head().y, standing.y, 0.1f);
}

// Who dies in the air falls by himself while his parts fall, too.
TEST_F(RagdollTest, LiesOnTheGroundWhereverTheCharacterGoes) {
    World::Scene().Find("floor")->SetActive(false);
    const std::vector<Vec3> corners{{-9, 0, -9}, {-9, 0, 9}, {9, 0, 9}, {9, 0, -9}};
    // Two triangles without any thickness, so a part that is pushed through has nothing beneath to
    // stop it.
    Object::Create("skin")->Add<MeshCollider>()->SetTriangles(corners, {0, 1, 2, 0, 2, 3});
    body->SetPosition({0, 2, 0});
    RunFrames(2, 0.02f);
    ragdoll->SetLimp(true);
    for (int i = 0; i < 150; ++i) {
        // Sinks by 0.04 a frame from height 2 and reaches 0 at frame 50. The parts are children of
        // this object, so its way down must not be added to their own fall and press them through
        // the ground.
        body->SetPosition({0, std::max(0.f, 2 - 0.04f * static_cast<float>(i)), 0});
        RunFrames(1, 0.02f);
    }
    for (const auto& part : ragdoll->parts) {
        EXPECT_GT(part->object->Position().y, 0.05f) << part->object->name;
        EXPECT_LT(part->object->Position().y, 0.5f) << part->object->name;
    }
}
