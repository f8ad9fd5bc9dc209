/*
 * Runs visual effects, motion helpers and upload tools in small worlds and compares their state
 * after a known stretch of time. Most tests build an object while it is inactive, set its fields
 * and then activate it, since components read them on starting. RunFrames then moves the world on
 * by a number of frames of a given length, so expected values can be worked out by hand. Two tests
 * load a whole scene and press its buttons instead, and the upload test talks to a web server of
 * its own.
 */
#include <thread>

#include "engine/content/scene.h"
#include "engine/draw/planar_reflection.h"
#include "engine/draw/screen.h"
#include "engine/physics/physics.h"
#include "game/devtools/copy_collider.h"
#include "game/devtools/scale_tiling_follow_screen_aspect.h"
#include "game/devtools/test_anim_material.h"
#include "game/devtools/test_cross_ui.h"
#include "game/devtools/test_fly.h"
#include "game/devtools/test_force_additive.h"
#include "game/devtools/test_move.h"
#include "game/devtools/test_upload_file.h"
#include "game/devtools/uh_file_sample.h"
#include "game/devtools/ui_infinite_scroll.h"
#include "game/weapons/beam.h"
#include "game/weapons/smooth_weapon_trail.h"
#include "tests/player.h"
#include "tests/web_server.h"
#include "tests/world_test.h"

namespace {

class SceneEffectsTest : public WorldTest {
protected:
    /// Inactive, so that its fields can be set first.
    static Ref<Object> Make(const std::string& name, Ref<Object> parent = nullptr) {
        const auto object = Object::Create(name, parent);
        object->SetActive(false);
        return object;
    }
    // Gives the object a box and a fresh material, so a test can tell whether a component writes
    // to this material or to one of its own.
    static Ref<MeshRenderer> AddMesh(const Ref<Object>& object) {
        const auto renderer = object->Add<MeshRenderer>();
        renderer->mesh = std::make_shared<Mesh>(MeshData::Box({}, {1, 1, 1}));
        renderer->SetMaterial(Share<Material>());
        return renderer;
    }
};

TEST_F(SceneEffectsTest, ABeamFlickersOnHoldsAndBeginsAgain) {
    const auto holder = Make("Holder");
    const auto light = Object::Create("Beam", holder);
    light->SetLocalScale({2, 5, 9});
    // Taken before the beam starts, to compare with the material the renderer uses later.
    const auto shared = AddMesh(light)->Materials()[0];
    const auto beam = holder->Add<Beam>();
    const auto sparks = Object::Create("Sparks")->Add<ParticleSystem>();
    // The empty entry checks that a gap in the list is skipped.
    beam->particles = {nullptr, sparks};
    holder->SetActive(true);
    float now = 0;
    struct Moment {
        float seconds, width;
    };
    // Width 0 stands for a beam that is off. It flickers, holds at full width, goes dark and
    // begins again: 0.7 at 0.15 and 1 at 0.35 return 5.4 seconds later, at 5.55 and 5.75.
    for (const auto [seconds, width] : {Moment{0.05f, 0},
                                        {0.15f, 0.7f},
                                        {0.25f, 0},
                                        {0.35f, 1},
                                        {3.3f, 1},
                                        {3.5f, 0},
                                        {5.2f, 0},
                                        {5.36f, 0.3f},
                                        {5.45f, 0},
                                        {5.55f, 0.7f},
                                        {5.65f, 0},
                                        {5.75f, 1}}) {
        // Steps of 1/64 add up exactly in binary, so the clock doesn't drift. Each moment is met
        // or passed by less than one step: 0.05 is checked at 4/64, or 0.0625.
        for (; now < seconds; now += 1 / 64.f) RunFrames(1, 1 / 64.f);
        EXPECT_EQ(light->IsActive(), width > 0) << seconds;
        EXPECT_EQ(sparks->isEmitting, width > 0) << seconds;
        if (width > 0) {
            // Only the thickness follows the width. Both x and z start from the x scale of 2, so
            // the 9 in z is given up, while the length of 5 stays.
            EXPECT_EQ(light->LocalScale(), (Vec3{2 * width, 5, 2 * width})) << seconds;
        }
    }
    const auto own = light->Get<MeshRenderer>()->Materials()[0];
    // The offset of the texture has moved but stays below 1. It is written to the renderer's own
    // material; the shared one must stay untouched, or everything using it would scroll too.
    EXPECT_GT(own->GetVec4("_MainTex_ST").w, 0);
    EXPECT_LT(own->GetVec4("_MainTex_ST").w, 1);
    EXPECT_FALSE(shared->Has("_MainTex_ST"));
    // A negative duration keeps the beam on.
    beam->beamDuration = -1;
    RunFrames(100);
    EXPECT_TRUE(light->IsActive());
}

TEST_F(SceneEffectsTest, ATrailFollowsTheBladeAsASmoothRibbon) {
    const auto blade = Object::Create("Blade");
    // Builds a trail over two nodes that hang on the same blade, one unit apart. Activation leaves
    // the trail off, so it has to be switched on explicitly.
    const auto add = [&](bool isHermite) {
        const auto holder = Make("Trail");
        const auto trail = holder->Add<SmoothWeaponTrail>();
        for (const float height : {0.f, 1.f}) {
            trail->nodes.push_back(Object::Create("Node", blade));
            trail->nodes.back()->SetLocalPosition({0, height, 0});
        }
        trail->segments = 3;
        trail->subdivisions = 1;
        trail->maxSegmentLength = 1;
        trail->material = Share<Material>();
        trail->useHermiteInterpolation = isHermite;
        holder->SetActive(true);
        EXPECT_FALSE(trail->IsEnabled());
        trail->SetEnabled(true);
        return trail;
    };
    const auto trail = add(false), same = add(true);
    // A row has two vertices, one per node. With one subdivision the even rows lie on places the
    // blade has been and the odd ones between them; 3 segments make 7 rows, or 14 vertices.
    const auto row = [&](int number) { return trail->Vertices()[number * 2]; };
    const auto moveTo = [&](Vec3 place) {
        // The trail takes up the blade's new place only when a frame runs.
        blade->SetPosition(place);
        RunFrames(1);
    };
    moveTo({1, 0, 0});  // as long as a segment may be
    EXPECT_EQ(row(0), (Vec3{1, 0, 0}));
    EXPECT_EQ(row(2), Vec3());
    moveTo({2, 0, 0});  // where the blade was last becomes the second row
    EXPECT_EQ(row(0), (Vec3{2, 0, 0}));
    EXPECT_EQ(row(2), (Vec3{1, 0, 0}));
    EXPECT_EQ(row(4), Vec3());
    // The trail has no more places yet, so the rows left over lie on its oldest one.
    EXPECT_EQ(row(6), row(4));
    moveTo({3, 1, 0});
    EXPECT_EQ(row(4), (Vec3{1, 0, 0}));
    // The numbers agree with the middle of a Catmull-Rom curve, with weights of -1, 9, 9 and -1
    // sixteenths. Through 3, 2, 1 and the repeated end 1, x is (-3 + 18 + 9 - 1) / 16 = 1.4375,
    // and y is -1 / 16.
    EXPECT_EQ(row(3), (Vec3{1.4375f, -0.0625f, 0}));  // bent, as the way turned
    EXPECT_EQ(trail->Vertices()[1], (Vec3{3, 2, 0}));
    // Both ways of interpolating must draw the same ribbon, apart from rounding.
    for (std::size_t i = 0; i < trail->Vertices().size(); ++i)
        EXPECT_LT(Length(trail->Vertices()[i] - same->Vertices()[i]), 1e-5f);
    // Across the ribbon x runs to 1 at the second node. Along it y falls from 1 at the blade to 0
    // at the tail, and must never rise on the way, even where rows coincide.
    EXPECT_EQ(trail->Uvs()[1].x, 1);
    EXPECT_NEAR(trail->Uvs()[1].y, 1, 1e-5f);
    EXPECT_EQ(trail->Uvs().back(), (Vec2{1, 0}));
    for (int i = 2; i < 14; i += 2) EXPECT_LE(trail->Uvs()[i].y, trail->Uvs()[i - 2].y);
    // A trail switched on again starts afresh: its last row is at the blade too, so no ribbon
    // stretches back to where it was switched off.
    trail->SetEnabled(false);
    moveTo({9, 0, 0});
    trail->SetEnabled(true);
    EXPECT_EQ(row(6), (Vec3{9, 0, 0}));
}

TEST_F(SceneEffectsTest, ATrailWithoutABladeIsLoggedAndStaysOff) {
    const auto trail = Object::Create("Trail")->Add<SmoothWeaponTrail>();
    EXPECT_NE(TakeLoggedErrors().find("needs a material"), std::string::npos);
    // Nothing is expected of these frames except that they run without nodes or material.
    trail->SetEnabled(true);
    RunFrames(2);
}

TEST_F(SceneEffectsTest, AReflectionIsSeenFromBelow) {
    const auto eye = Object::Create("Eye")->Add<Camera>();
    eye->fieldOfView = 41;
    eye->object->SetPosition({2, 3, 4});
    eye->object->SetRotation(FromAngles({20, 30, 15}));
    const auto water = Make("Water");
    water->SetPosition({0, 1, 0});
    const auto reflection = water->Add<PlanarReflection>();
    const auto below = Object::Create("Below")->Add<Camera>();
    // Set before the water is activated, like the other fields here.
    reflection->reflectionCamera = below;
    water->SetActive(true);
    RunFrames(1);
    // The eye is mirrored in the water's height of 1: y becomes 2 * 1 - 3 = -1, while x and z
    // stay.
    EXPECT_EQ(below->object->Position(), (Vec3{2, -1, 4}));
    const Vec3 angles = ToAngles(below->object->Rotation());
    // The pitch of 20 turns into -20, read as 340. The heading is kept and the roll of 15 is
    // dropped.
    EXPECT_NEAR(angles.x, 340, 0.01f);
    EXPECT_NEAR(angles.y, 30, 0.01f);
    EXPECT_NEAR(TurnBetween(angles.z, 0), 0, 0.01f);
    EXPECT_EQ(below->fieldOfView, 41);
    ASSERT_TRUE(below->Target());
    const float aspect = Screen::width / Screen::height;
    // The picture is 512 high and takes its width from the screen's proportions, rounded to whole
    // pixels.
    EXPECT_EQ(below->PictureSize(), (Vec2{std::nearbyint(aspect * 512), 512}));
    // A second camera in the world must not take over as the main one.
    EXPECT_EQ(Camera::Main(), eye);
}

TEST_F(SceneEffectsTest, ATilingKeepsItsProportionsOnEveryScreen) {
    const auto object = Make("Paper");
    const auto image = object->Add<TiledImage>();
    object->Add<ScaleTilingFollowScreenAspect>()->image = image;
    // The screen's size is static, so it is put back at the end for the tests that follow.
    const Vec2 before{Screen::width, Screen::height};
    // The 2.5 tiles hold for 16:9, and a wider screen needs fewer in height: 2.5 * (16 / 9) / 2 =
    // 2.2222 for 2000 x 1000, and 2.5 * (16 / 9) / (4 / 3) = 3.3333 for 1024 x 768.
    for (const auto& [screen, tiles] :
         {std::pair(Vec2{1920, 1080}, 2.5f), {{2000, 1000}, 2.2222223f}, {{1024, 768}, 3.3333333f}}) {
        Screen::width = screen.x;
        Screen::height = screen.y;
        // The tiling is worked out on activation, so the object is switched off and on for each
        // screen. The result must not build on the one before.
        object->SetActive(true);
        EXPECT_EQ(image->tiling.x, 2.5f);
        EXPECT_NEAR(image->tiling.y, tiles, 1e-5f);
        object->SetActive(false);
    }
    Screen::width = before.x;
    Screen::height = before.y;
}

TEST_F(SceneEffectsTest, AStripOfIconsHasNoEnd) {
    const auto view = Make("View");
    view->Add<RectTransform>()->size = {1000, 200};
    const auto content = Object::Create("Content", view);
    const auto place = content->Add<RectTransform>();
    place->anchorMin = place->anchorMax = place->pivot = {0, 0.5f};
    const auto list = content->Add<ListLayout>();
    list->isHorizontal = true;
    list->spacing = 20;
    // Room for 13 icons of 200 with 12 gaps of 20. The view of 1000 takes 5 icons at 220 each, so
    // 5 copies go before the 3 listed ones and 5 behind.
    place->size = {13 * 220 - 20, 200};
    const auto scroll = view->Add<ScrollView>();
    scroll->content = place;
    scroll->isHorizontal = true;
    const auto strip = view->Add<UI_InfiniteScroll>();
    strip->scrollRectIcon = scroll;
    strip->viewPortTransform = view->Get<RectTransform>();
    strip->contentPanelTransform = place;
    strip->horizontal = list;
    for (const auto* name : {"A", "B", "C"}) {
        strip->iconList.push_back(Object::Create(name, content)->Add<RectTransform>());
        strip->iconList.back()->size = {200, 200};
    }
    view->SetActive(true);
    // Frames of no length let the strip work while the scroll view's speed moves nothing.
    RunFrames(1, 0);
    std::string row;
    content->ForEachChild([&](const Object& icon) { row += icon.name[0]; });
    EXPECT_EQ(row, "BCABCABCABCAB");
    // The listed icons begin after 5 * 220 = 1100; a round is 3 * 220 = 660, and -1100 + 660 =
    // -440 shows the same picture.
    EXPECT_EQ(place->anchoredPosition.x, -440);  // the listed ones, a round further
    RunFrames(1, 0);
    scroll->velocity = {300, 0};
    // Past the start the strip jumps back by a round, 10 - 660 = -650, where the same icons are in
    // view.
    place->anchoredPosition.x = 10;
    RunFrames(1, 0);
    EXPECT_EQ(place->anchoredPosition.x, -650);
    // Stands for a scroll view that loses its speed through the jump; the strip gives it back a
    // frame later, so the swing goes on.
    scroll->velocity = {};
    RunFrames(1, 0);
    EXPECT_EQ(scroll->velocity.x, 300);
    // Exactly one round along is still within bounds, so nothing jumps.
    place->anchoredPosition.x = -660;
    RunFrames(1, 0);
    EXPECT_EQ(place->anchoredPosition.x, -660);
}

TEST_F(SceneEffectsTest, AMaterialMovesInStepsAndRests) {
    const auto object = Make("Sign");
    const auto renderer = AddMesh(object);
    const auto sign = object->Add<TestAnimMaterial>();
    // Equal ends make the pause exactly 1 second.
    sign->pauseRange = {1, 1};
    object->SetActive(true);
    // Both offsets go up by a quarter and return to 0 after 0.75. The zeros that follow are the
    // pause, which takes seven frames of 0.1501 seconds to pass, before the next round starts.
    for (const float expected : {0.f, 0.25f, 0.5f, 0.75f, 0.f, 0.f, 0.f, 0.f, 0.f, 0.f, 0.f, 0.f, 0.25f}) {
        RunFrames(1, 0.1501f);
        EXPECT_EQ(renderer->Materials()[0]->GetVec4("_Offset"), (Vec4{expected, expected, 0, 0}));
    }
}

class TestsceneTest : public SceneEffectsTest {
protected:
    // The player, as a member, exists before the scene is loaded. The first frames run here so
    // that each test finds the scene started.
    TestsceneTest() {
        Scene::Load("scenes/Testscene1.scene");
        RunFrames(3, 1 / 60.f);
    }
    static Rect RectOf(const char* name) { return Player::Find(name)->Get<RectTransform>()->ScreenRect(); }
    Player player;
};

TEST_F(TestsceneTest, EveryButtonDoesWhatItSays) {
    const auto ball = Player::Find("World/Ball");
    player.Tap("Grid/Launch");
    // A fifth of a second is enough for the launched ball to be above 1.
    RunFrames(12, 1 / 60.f);
    EXPECT_GT(ball->Position().y, 1);
    player.Tap("Grid/Force");
    player.Tap("Grid/Move");
    EXPECT_NEAR(Length(Player::Find("World/Marked")->LocalPosition()), 1, 0.001f);
    player.Tap("Grid/Copy");
    EXPECT_TRUE(Player::Find("World/Copy/Body")->Get<BoxCollider>());
    // These buttons have no result checked here; pressing them must merely do no harm. Clear comes
    // after Copy, so there are colliders to remove.
    for (const auto* each : {"Grid/Clear", "Grid/Asset", "Grid/Folder"}) player.Tap(each);
}

TEST_F(TestsceneTest, FourPanelsLeaveOnlyTheTargetOpen) {
    for (const auto& [button, target] :
         {std::pair("FocusStrip", "Interface/Strip"), {"FocusTools", "Tools/Grid"}}) {
        player.Tap(button);
        // The rectangles are read again after each tap, since the panels move. Left and right end
        // at the sides of the hole; top and bottom are only as wide as the hole, so the four don't
        // overlap.
        const Rect hole = RectOf(target), left = RectOf("Frame/Left"), right = RectOf("Frame/Right");
        const Rect top = RectOf("Frame/Top"), bottom = RectOf("Frame/Bottom");
        EXPECT_NEAR(left.XMax(), hole.xMin, 0.1f) << target;
        EXPECT_NEAR(right.xMin, hole.XMax(), 0.1f) << target;
        EXPECT_NEAR(top.yMin, hole.YMax(), 0.1f) << target;
        EXPECT_NEAR(bottom.YMax(), hole.yMin, 0.1f) << target;
        EXPECT_NEAR(top.width, hole.width, 0.1f) << target;
    }
    // With everything open the panels shrink to nothing: the side ones in width, the others in
    // height.
    player.Tap("FocusAll");
    for (const auto* side : {"Frame/Left", "Frame/Right"}) EXPECT_EQ(RectOf(side).width, 0) << side;
    for (const auto* side : {"Frame/Top", "Frame/Bottom"}) EXPECT_EQ(RectOf(side).height, 0) << side;
}

TEST_F(SceneEffectsTest, CollidersAreCopiedToTheSamePlaces) {
    const auto from = Object::Create("From"), to = Object::Create("To");
    // Both trees have the same names, as a collider is copied to the object at the same path.
    for (const auto& root : {from, to}) Object::Create("Arm", Object::Create("Body", root));
    const auto source = from->Find("Body/Arm")->Add<BoxCollider>();
    source->size = {1, 2, 3};
    source->layer = 5;
    // There is no "Lost" below the target, so this collider has nowhere to go, and the count of 1
    // below shows that it was left out.
    Object::Create("Lost", from)->Add<SphereCollider>();
    const auto copier = Object::Create("Copier")->Add<CopyCollider>();
    copier->CopyColliders();  // of nothing
    copier->sourceRoot = from;
    copier->targetRoot = to;
    copier->CopyColliders();
    const auto copy = to->Find("Body/Arm")->Get<BoxCollider>();
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->size, source->size);
    EXPECT_EQ(copy->layer, 5);
    EXPECT_EQ(to->GetAllBelow<Collider>().size(), 1u);
    // Moved aside because both trees stand at the origin, where a ray would meet either box.
    // Clearing must then take the copy and leave the source.
    to->SetPosition({10, 0, 0});
    EXPECT_TRUE(Physics::CastRay({10, 5, 0}, {0, -1, 0}, 10));
    copier->ClearTargetColliders();
    EXPECT_FALSE(Physics::CastRay({10, 5, 0}, {0, -1, 0}, 10));
    EXPECT_TRUE(Physics::CastRay({0, 5, 0}, {0, -1, 0}, 10));
}

class MotionTest : public SceneEffectsTest {
protected:
    static Ref<Body> AddBall() {
        const auto ball = Object::Create("Ball");
        ball->Add<SphereCollider>();
        const auto body = ball->Add<Body>();
        // A kinematic body would not be moved by gravity.
        body->SetKinematic(false);
        return body;
    }
};

TEST_F(MotionTest, AFlightHangsAtItsTopAndThenFallsFaster) {
    const auto body = AddBall();
    const auto holder = Make("Fly");
    const auto fly = holder->Add<TestFly>();
    fly->body = body;
    fly->launchVelocity = {0, 2, 0};
    fly->riseGravity = {0, -10, 0};
    fly->fallGravity = {0, -20, 0};
    fly->apexHangTime = 0.2f;
    holder->SetActive(true);
    fly->Launch();
    // Nine frames are 0.18 seconds: 2 - 10 * 0.18 = 0.2, just short of the top at 0.2 seconds.
    RunFrames(9, 0.02f);
    EXPECT_NEAR(body->Velocity().y, 0.2f, 0.01f);
    RunFrames(3, 0.02f);
    const float hanging = body->Velocity().y;
    // These 0.12 seconds lie within the hang of 0.2, so the speed must not change at all.
    RunFrames(6, 0.02f);
    EXPECT_EQ(body->Velocity().y, hanging);
    RunFrames(10, 0.02f);
    const float falling = body->Velocity().y;
    RunFrames(5, 0.02f);
    // The hang is over, and 0.1 seconds at 20 take away 2.
    EXPECT_NEAR(body->Velocity().y, falling - 2, 0.01f);
    holder->Destroy();
    // A frame without length adds no speed of its own. With the helper gone, only the world's
    // gravity is left: 9.81 * 0.1 = 0.981.
    RunFrames(1, 0);
    const float before = body->Velocity().y;
    RunFrames(5, 0.02f);
    EXPECT_NEAR(body->Velocity().y, before - 0.981f, 0.01f);
}

TEST_F(MotionTest, ARisingBodyIsSpedUpWithinLimits) {
    const auto test = Object::Create("Force")->Add<TestForceAdditive>();
    test->body = AddBall();
    test->force = {-1, 2, 3};
    test->maxVelocity = {5, 5, 5};
    test->ApplyVelocity();
    EXPECT_EQ(test->body->Velocity(), (Vec3{-1, 2, 3}));
    test->ApplyVelocity();
    EXPECT_EQ(test->body->Velocity(), (Vec3{1, 4, 5}));
    // No frame runs between the calls, so gravity plays no part. Each axis has its own limit of 5:
    // z stops there on the second call, where 3 + 3 would be 6, and y on the third, where 4 + 2
    // would be.
    test->ApplyVelocity();
    EXPECT_EQ(test->body->Velocity(), (Vec3{0, 5, 5}));
}

TEST_F(SceneEffectsTest, FilesReachTheHostOfTheDevelopers) {
    WebServer server({{"/Test", ""}, {"/Upload.php", "https://files/1"}});
    // Runs frames until the server has heard something, and gives up after 1000 tries. The real
    // sleep of 2 milliseconds leaves the network time that simulated frames alone wouldn't give.
    const auto waitFor = [&](const std::string& path) {
        std::string heard;
        for (int i = 0; i < 1000 && heard.empty(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            RunFrames(1, 0.002f);
            heard = server.TakeRequests();
        }
        EXPECT_TRUE(heard.starts_with("POST " + path)) << heard;
        return heard;
    };
    const auto form = Make("Form");
    // The host must be set before activation, which is what sends the form.
    form->Add<TestUploadFile>()->host = server.Address();
    form->SetActive(true);
    const auto sent = waitFor("/Test");
    EXPECT_LT(sent.find("field1=foo&field2=bar"), sent.find("my file data"));
    EXPECT_NE(sent.find("filename=\"myfile.txt\""), std::string::npos);

    const auto sample = Object::Create("Sample")->Add<UHFileSample>();
    sample->host = server.Address();
    // A missing file is reported in the log when the upload is asked for.
    sample->sampleFilePath = "tests/data/nothing.txt";
    sample->UploadSample();
    EXPECT_NE(TakeLoggedErrors().find("there is no file"), std::string::npos);
    sample->sampleFilePath = "content/ui/theme.values";
    sample->UploadSample();
    // The name sent ends in the file's own name, without its folders, after something put in front
    // of it.
    EXPECT_NE(waitFor("/Upload.php").find(" - theme.values\""), std::string::npos);
}

TEST_F(MotionTest, AnObjectIsPlacedAgainstARoll) {
    const auto test = Object::Create("Move")->Add<TestMove>();
    test->rollSource = Object::Create("Roll");
    test->rollSource->SetRotation(FromAngles({0, 0, 90}));
    test->positionSource = Object::Create("Source");
    test->positionSource->SetPosition({1, 0, 0});
    test->target = Object::Create("Target");
    test->UpdatePosition();
    // The offset is turned against the roll: 90 degrees take (1, 0, 0) to (0, -1, 0), where
    // turning with it would give (0, 1, 0). The tolerance covers the rounding of the rotation.
    EXPECT_LT(Length(test->target->LocalPosition() - Vec3{0, -1, 0}), 1e-5f);
}

}  // namespace
