/*
 * Checks effects by their numbers rather than by their looks: how many particles and trail points
 * exist, and where the corners of lines and decals lie. Objects are made in the test world and
 * moved on with RunFrames, using steps of 0.125 seconds where the count depends on time. Lines and
 * decals are drawn straight into a DrawList, whose quads are then measured. Those quads are shared
 * by all lists, so they are cleared before each measurement.
 */
#include "engine/draw/decal_projector.h"
#include "engine/draw/mesh_renderer.h"
#include "engine/draw/node_places.h"
#include "engine/draw/particle_system.h"
#include "engine/draw/quads.h"
#include "engine/draw/trail_renderer.h"
#include "tests/world_test.h"

namespace {

using EffectsTest = WorldTest;

TEST_F(EffectsTest, AMaterialStaysWhileItsFrameIsDrawn) {
    // Held weakly, so the check sees whether Quads itself keeps the material once another one is
    // asked for.
    const std::weak_ptr<Material> plain = Quads::MaterialFor(nullptr);
    const auto picture = std::make_shared<Texture>(Picture{1, 1, {255, 0, 0, 255}});
    Quads::MaterialFor(picture);
    EXPECT_FALSE(plain.expired());
}

TEST_F(EffectsTest, ParticlesBeginAnewWithEachActivationAndEndByThemselves) {
    const auto object = Object::Create("Effect");
    const auto particles = object->Add<ParticleSystem>();
    particles->burst = 5;
    particles->rate = 8;
    particles->seconds = 1;
    particles->life = {0.5f, 0.5f};
    RunFrames(1, 0.125f);
    // The burst of 5 and 8 * 0.125 = 1 from the rate.
    EXPECT_EQ(particles->Count(), 6);
    RunFrames(7, 0.125f);
    // After 8 frames, one second, those younger than half a second remain: 8 * 0.5 = 4.
    EXPECT_EQ(particles->Count(), 4);  // the burst is over
    object->SetActive(false);
    object->SetActive(true);
    RunFrames(1, 0.125f);
    EXPECT_EQ(particles->Count(), 6);
    // With the frame before, 14 frames make 1.75 seconds, more than the one second of emission and
    // the half second of life together.
    RunFrames(13, 0.125f);
    EXPECT_EQ(particles->Count(), 0);
}

TEST_F(EffectsTest, ATrailFollowsItsObjectUntilItIsCleared) {
    const auto object = Object::Create("Arrow");
    const auto trail = object->Add<TrailRenderer>();
    trail->seconds = 0.5f;
    for (int i = 0; i < 20; ++i) {
        object->SetPosition({static_cast<float>(i), 0, 0});
        RunFrames(1, 0.125f);
    }
    EXPECT_EQ(trail->points.front(), (Vec3{19, 0, 0}));
    // Half a second holds four steps of 0.125 seconds, which lie between five points. The newest
    // comes first.
    EXPECT_EQ(trail->points.size(), 5u);
    trail->Clear();
    // Without this the next frame would begin a new trail at the object.
    trail->isDrawing = false;
    RunFrames(1);
    EXPECT_TRUE(trail->points.empty());
}

TEST_F(EffectsTest, ALineThatPassesTheEyeStaysThin) {
    const auto line = Object::Create("Shot")->Add<LineRenderer>();
    line->widest = 0.01f;
    DrawList list;
    list.Begin({});
    // The width is limited to a share of the distance to the eye: 0.5 * 0.01 gives 0.005. At 20
    // the limit would be 0.2, so the line keeps its own width of 0.1.
    for (const auto& [aside, width] : {std::pair(0.5f, 0.005f), {20, 0.1f}}) {
        line->points = {{aside, 0, 30}, {aside, 0, -30}};
        DrawList::Clear();
        line->Draw(list);
        const auto& corners = DrawList::Quads();
        EXPECT_NEAR(Length(corners.at(0).position - corners.at(2).position), width, 1e-5f);
    }
}

// A decal half over the edge of a box, thrown from above and from the side.
TEST_F(EffectsTest, DecalsWrapAroundEdges) {
    const auto box = Object::Create("Box")->Add<MeshRenderer>();
    // The top lies at y = 0 and the right side at x = 1, so the decal at {1, 0, 0} sits exactly on
    // the edge between them.
    box->mesh = std::make_shared<Mesh>(MeshData::Box({0, -0.5f, 0}, {2, 1, 2}));
    const auto object = Object::Create("Decal");
    object->SetPosition({1, 0, 0});
    object->SetRotation(FromAngles({45, -90, 0}));  // down and to the left
    const auto decal = object->Add<DecalProjector>();
    decal->texture = Texture::White();

    DrawList list;
    list.Begin({});
    DrawList::Clear();
    decal->Draw(list);
    int above = 0, beside = 0;
    for (const auto& corner : DrawList::Quads()) {
        EXPECT_LT(Length(corner.position - object->Position()), 0.9f);
        // Corners count for a face only if they lie on its plane and clearly away from the edge,
        // since a corner on the edge belongs to both.
        above += corner.position.x < 0.9f && std::abs(corner.position.y) < 0.001f;
        beside += corner.position.y < -0.1f && std::abs(corner.position.x - 1) < 0.001f;
    }
    EXPECT_GT(above, 0);
    EXPECT_GT(beside, 0);
}

TEST_F(EffectsTest, DecalsStayOnlyOnWhatStays) {
    const auto addBox = [](Vec3 middle) {
        const auto box = Object::Create("Box")->Add<MeshRenderer>();
        box->mesh = std::make_shared<Mesh>(MeshData::Box({}, {0.2f, 0.2f, 0.2f}));
        box->object->SetPosition(middle);
        return box->object;
    };
    addBox({});
    // With sides of 0.2 the tops lie at 0.4 and 0.3, above the 0.1 of the first box. The highest
    // corner of the decal therefore tells which box still carries it.
    const auto weapon = addBox({0, 0.3f, 0}), shield = addBox({0.2f, 0.2f, 0});
    const auto object = Object::Create("Decal");
    object->SetRotation(FromAngles({90, 0, 0}));
    const auto decal = object->Add<DecalProjector>();
    decal->texture = Texture::White();
    const auto highest = [&] {
        DrawList list;
        list.Begin({});
        DrawList::Clear();
        decal->Draw(list);
        // Lower than any of the boxes, so a decal without corners fails the comparisons.
        float height = -1;
        for (const auto& corner : DrawList::Quads()) height = std::max(height, corner.position.y);
        return height;
    };
    EXPECT_NEAR(highest(), 0.4f, 0.001f);
    weapon->SetPosition({3, 0.3f, 0});
    EXPECT_NEAR(highest(), 0.3f, 0.001f);
    shield->SetActive(false);
    EXPECT_NEAR(highest(), 0.1f, 0.001f);
}

TEST_F(EffectsTest, ObjectsLieWhereTheModelNamesTheirPlaces) {
    const auto gun = Object::Create("Gun");
    // Kept inactive until the child and the model path are set, so that both are there when the
    // component starts.
    gun->SetActive(false);
    const auto muzzle = Object::Create("Muzzle", gun);
    gun->Add<NodePlaces>()->model = "models/weapons/smg.glb";
    gun->SetActive(true);
    EXPECT_GT(muzzle->LocalPosition().z, 0.1f);  // barrels point forward
}

}  // namespace
