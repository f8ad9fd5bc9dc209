/*
 * Draws small scenes into a hidden window of 320 by 180 pixels and judges the result, either
 * against stored pictures or by counting the pixels that changed between two drawings. The fixture
 * sets up a camera, a sun with a sky and a green ground; the tests add boxes and an animated hero.
 * Drawing takes no time in the world, so two pictures differ only by what the test changed in
 * between. Some settings, such as RenderQuality::current, are global, and tests that change them
 * put them back.
 */
#include "engine/animation/model_animator.h"
#include "engine/content/scene.h"
#include "engine/draw/camera.h"
#include "engine/draw/ground_shadow.h"
#include "engine/draw/outline.h"
#include "engine/draw/render_quality.h"
#include "engine/draw/skinned_mesh_renderer.h"
#include "engine/draw/sky.h"
#include "engine/draw/sun.h"
#include "tests/engine/draw/draw_test.h"
#include "tests/picture_check.h"
#include "tests/temporary_content.h"

namespace {

const std::string heroModel = "../tests/data/hero.glb";

class RendererTest : public DrawTest {
protected:
    RendererTest() {
        const auto eye = Object::Create("Eye");
        // The eye stands in front of the origin and, turned by 180 degrees, looks along -z and
        // slightly down. World -x is therefore on the right of the picture.
        eye->SetLocalPosition({0, 1.3f, 3.5f});
        eye->SetLocalRotation(FromAngles({12, 180, 0}));
        camera = eye->Add<Camera>();
        camera->fieldOfView = 40;
        const auto light = Object::Create("Sun");
        light->SetLocalRotation(FromAngles({45, -140, 0}));
        light->Add<Sun>();
        light->Add<Sky>();
        // Its middle is half its height below zero, so the ground that things stand on is at y =
        // 0.
        ground = AddBox({0, -0.5f, 0}, {6, 1, 6}, {0.5f, 0.8f, 0.3f, 1});
    }

    Ref<MeshRenderer> AddBox(Vec3 middle, Vec3 size, Color color) {
        const auto box = Object::Create("Box")->Add<MeshRenderer>();
        box->mesh = std::make_shared<Mesh>(MeshData::Box(middle, size));
        // A copy, because a material can be shared and setting the colour in place would paint
        // other renderers too.
        const auto material = Share(Material(*box->Materials()[0]));
        material->Set("_Color", color);
        box->SetMaterial(material);
        return box;
    }

    Ref<SkinnedMeshRenderer> AddHero() {
        const auto hero = Object::Create("Hero");
        // Inactive while it is put together, so the components find the model, controller and mesh
        // when they start.
        hero->SetActive(false);
        const auto animator = hero->Add<ModelAnimator>();
        animator->model = heroModel;
        animator->controller = "../tests/data/hero.animator";
        const auto renderer = hero->Add<SkinnedMeshRenderer>();
        renderer->mesh = Mesh::Load(heroModel);
        hero->SetActive(true);
        return renderer;
    }

    Picture Draw() {
        // A frame of zero seconds draws without moving the animation on.
        RunFrames(1, 0);
        return RenderTarget::ReadWindow();
    }

    Ref<Camera> camera;
    Ref<MeshRenderer> ground;
};

TEST_F(RendererTest, DrawsAnAnimatedHeroInTheSun) {
    AddHero();
    AddBox({-1, 0.4f, 0.3f}, {0.6f, 0.8f, 0.6f}, {0.9f, 0.3f, 0.2f, 1});
    ExpectPicture(Draw(), "hero");
    Window::LoseContext();
    ExpectPicture(Draw(), "hero");
    // The dialect is chosen when a context is made, so it takes effect with the loss that follows.
    Window::prefersPhoneDialect = true;
    Window::LoseContext();
    EXPECT_TRUE(Gpu::IsPhone());
    ExpectPicture(Draw(), "hero");
    Window::prefersPhoneDialect = false;
}

TEST_F(DrawTest, ShowsEveryLook) {
    Scene::Load("../tests/data/looks.scene");
    RunFrames(30, 1 / 60.f);
    ExpectPicture(RenderTarget::ReadWindow(), "looks");
}

TEST_F(RendererTest, AStillCameraDrawsOnceAndSoftensWhatIsFar) {
    const auto near = AddBox({0.7f, 1, 1}, {0.5f, 0.5f, 0.5f}, {0.9f, 0.3f, 0.2f, 1});
    AddBox({-0.7f, 1, -2}, {0.8f, 0.8f, 0.8f}, {0.2f, 0.3f, 0.9f, 1});
    camera->isStill = true;
    camera->blur = 60;
    camera->sharpUntil = 3;
    ExpectPicture(Draw(), "still");
    // The camera is still and keeps its picture, so the box must stay visible although it is gone.
    near->object->SetActive(false);
    ExpectPicture(Draw(), "still");
    // After a loss the picture has to be drawn anew, and it matches the stored one only if the box
    // is back.
    near->object->SetActive(true);
    Window::LoseContext();
    ExpectPicture(Draw(), "still");
    near->object->SetActive(false);
    // Refresh is what makes a still camera notice that the box has gone.
    camera->Refresh();
    const auto picture = Draw();
    const auto* pixel = &picture.pixels[(70 * 320 + 90) * 4];  // where the near one was
    EXPECT_GT(pixel[1], pixel[0]);
    // Moving the camera has to renew the picture without a call of Refresh.
    camera->object->SetLocalPosition(camera->object->Position() + Vec3{0, 0.5f, 0});
    EXPECT_NE(Draw().pixels, picture.pixels);
}

// Counts pixels whose red differs by more than 20 of 255, so small rounding differences do not
// matter. Both pictures must have the same size, since the size of the first one rules the loop.
int CountChanges(const Picture& one, const Picture& other) {
    int count = 0;
    for (std::size_t i = 0; i < one.pixels.size(); i += 4)
        count += std::abs(one.pixels[i] - other.pixels[i]) > 20;
    return count;
}

TEST_F(RendererTest, WhatMovesBeforeAStillPictureLooksAsIfAllWereDrawn) {
    const auto box = AddBox({0.7f, 1.2f, 1}, {0.5f, 0.7f, 0.5f}, {0.9f, 0.3f, 0.2f, 1});
    box->layer = 1;
    box->castsShadow = false;  // none falls on what stands still
    box->object->SetLocalRotation(FromAngles({0, 0, 10}));
    // Layers of a camera are bits: 1 shows layer 0 and 2 shows layer 1, so the first camera leaves
    // the box to the second.
    camera->layers = 1;
    const auto second = Object::Create("Second eye");
    second->SetLocalPosition(camera->object->Position());
    second->SetLocalRotation(camera->object->Rotation());
    const auto near = second->Add<Camera>();
    near->fieldOfView = camera->fieldOfView;
    near->layers = 2;
    near->drawOrder = 1;
    // The second camera keeps the colours that the first one has drawn and draws over them.
    near->clear = CameraClear::Depth;
    const auto moving = Draw();
    camera->isStill = true;
    EXPECT_EQ(CountChanges(moving, Draw()), 0);
    box->SetEnabled(false);
    // Without this the equality above would also hold if the box were never visible.
    EXPECT_GT(CountChanges(moving, Draw()), 300);
}

TEST_F(RendererTest, WhatMovesThrowsAShadowOnTheGroundOfAMap) {
    const auto earth = Share(Material(*ground->Materials()[0]));
    earth->switches = "GROUND";
    ground->SetMaterial(earth);
    ground->castsShadow = false;
    // The level is exchanged for this test and put back at its end.
    const auto quality = std::exchange(RenderQuality::current, RenderQuality::levels[1]);
    const auto box = AddBox({0, 1.2f, 0}, {0.5f, 0.7f, 0.5f}, {0.9f, 0.3f, 0.2f, 1});
    const auto dark = Draw();
    // The box itself stays visible, so the pixels that change are those of its shadow.
    box->castsShadow = false;
    EXPECT_GT(CountChanges(dark, Draw()), 300);
    RenderQuality::current = quality;
}

TEST_F(RendererTest, AnOutlineLeavesItsModelVisible) {
    const auto empty = Draw();
    const auto hero = AddHero();
    const auto plain = Draw();
    // The number of pixels that the hero covers, as a measure for the width of the outline.
    const int size = CountChanges(empty, plain);
    const auto outline = hero->object->Add<Outline>();
    // Switching a renderer off and on puts it last in turn. The outline must stay a thin line
    // whichever of the two comes later.
    for (const Ref<Renderer>& later : {Ref<Renderer>(outline), Ref<Renderer>(hero)}) {
        later->SetEnabled(false);
        later->SetEnabled(true);
        const int line = CountChanges(plain, Draw());
        EXPECT_GT(line, 0);
        EXPECT_LT(line, size / 3);
    }
}

TEST_F(RendererTest, AnOutlineIsSeenBeforeTheSky) {
    // Without the ground there is sky behind the hero, which must not paint over the outline in
    // either mode.
    ground->SetEnabled(false);
    const auto hero = AddHero();
    const auto plain = Draw();
    const auto outline = hero->object->Add<Outline>();
    for (const bool isOnTop : {false, true}) {
        outline->isOnTop = isOnTop;
        EXPECT_GT(CountChanges(plain, Draw()), 100);
    }
}

TEST_F(RendererTest, WhatIsDrawnLaterHidesAnOutlineThatShowsThroughWalls) {
    // The wall stands between the eye and the hero and hides him, so whatever changes in the
    // picture is his outline.
    const auto wall = AddBox({0, 1, 1}, {2, 2, 0.1f}, {0.5f, 0.5f, 0.5f, 1});
    const auto plain = Draw();
    const auto outline = AddHero()->object->Add<Outline>();
    outline->isOnTop = true;
    EXPECT_GT(CountChanges(plain, Draw()), 100);
    // Drawn later than the outline, the wall covers it again and the picture is as it was without
    // the hero.
    wall->earliest = 3;
    EXPECT_EQ(CountChanges(plain, Draw()), 0);
}

TEST_F(RendererTest, WhoIsSmallOnTheScreenHasASimplerMesh) {
    const auto hero = AddHero();
    // Compares a picture with the hero to one without him, then switches him on again for the next
    // question.
    const auto seesHero = [&] {
        const auto with = Draw().pixels;
        hero->SetEnabled(false);
        const auto without = Draw().pixels;
        hero->SetEnabled(true);
        return with != without;
    };
    const auto quality = RenderQuality::current;
    RenderQuality::current.trianglesForPixel = 0.5f;
    // This box lies wholly inside the ground, so the hero vanishes from the picture as soon as his
    // simpler mesh is chosen.
    const auto underground = MeshData::Box({0, -0.5f, 0}, {0.1f, 0.1f, 0.1f});
    camera->object->SetLocalPosition({0, 1, 20});
    camera->object->SetLocalRotation(FromAngles({0, 180, 0}));
    EXPECT_TRUE(seesHero());
    hero->simpler = {std::make_shared<Mesh>(underground)};
    EXPECT_FALSE(seesHero());
    // From nearby he covers more pixels, and the full mesh has to return.
    camera->object->SetLocalPosition({0, 1, 3});
    EXPECT_TRUE(seesHero());
    RenderQuality::current.trianglesForPixel = 0;
    EXPECT_TRUE(seesHero()) << "he is large on a small screen";
    RenderQuality::current = quality;
}

TEST_F(RendererTest, ALayerWithASunOfItsOwnIsNotLitByThatOfTheStage) {
    const auto own = Object::Create("Own sun")->Add<Sun>();
    // 32 is the bit of layer 5.
    own->layers = 32;
    EXPECT_EQ(Sun::Over(32), own);
    EXPECT_NE(Sun::Over(1), own);
    EXPECT_NE(Sun::Over(camera->layers), own) << "nor does it light the stage";
}

TEST_F(RendererTest, WithoutShadowsASoftSpotKeepsFeetOnTheGround) {
    const auto shade = Object::Create("Shade")->Add<GroundShadow>();
    shade->object->SetLocalPosition({0, 0.01f, 0});
    const auto at = camera->WorldToScreen(shade->object->Position());
    const auto light = [&] {
        const auto picture = Draw();
        // Screen positions count y from the bottom and pictures count rows from the top, hence 180
        // - y. The 1 picks green, the strongest channel of the ground.
        return picture.pixels[((180 - std::lround(at.y)) * 320 + std::lround(at.x)) * 4 + 1];
    };
    const int inTheSun = light();
    // At the lowest level the soft spot stands in for the missing shadows. With the former level
    // back, the ground must be as bright as before, so the spot is not drawn there.
    const auto quality = std::exchange(RenderQuality::current, RenderQuality::levels[0]);
    EXPECT_LT(light(), inTheSun - 20);
    RenderQuality::current = quality;
    EXPECT_NEAR(light(), inTheSun, 2);
}

TEST_F(RendererTest, FollowsTheSizeOfTheWindow) {
    RunFrames(1);
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 200, 200);
    // The new size arrives as an event, so it has to be read before the next drawing.
    Window::ReadEvents();
    const auto picture = Draw();
    EXPECT_EQ(picture.width, 200);
    EXPECT_NEAR(camera->WorldToScreen({0, 1, 0}).x, 100, 0.01f);
    // The last pixel of the last row. More green than blue means ground, so the picture fills the
    // new height and width.
    const auto* lowest = &picture.pixels[(199 * 200 + 199) * 4];
    EXPECT_GT(lowest[1], lowest[2]);  // grass down to the corner
}

TEST_F(RendererTest, TellsWhereThingsAreOnTheScreen) {
    // Without the tilt the point at eye height lies exactly in the middle, at 160 and 90, and its
    // z is the distance of 3.5.
    camera->object->SetLocalRotation(FromAngles({0, 180, 0}));
    const Vec3 ahead = camera->WorldToScreen({0, 1.3f, 0});
    EXPECT_NEAR(ahead.x, 160, 0.1f);
    EXPECT_NEAR(ahead.y, 90, 0.1f);
    EXPECT_NEAR(ahead.z, 3.5f, 0.001f);
    const Vec3 corner = camera->WorldToScreen({-1, 2, 0});  // it looks back, so this is right of it
    EXPECT_GT(corner.x, 200);
    EXPECT_GT(corner.y, 110);
    // At z = 5 the point is behind the eye, which shows as a negative distance.
    EXPECT_LT(camera->WorldToScreen({0, 1.3f, 5}).z, 0);
    const Vec3 way = camera->DirectionThrough({corner.x, corner.y});
    // The way from the eye to the corner is {-1, 0.7, -3.5}. Dividing by z compares the direction
    // whatever its length.
    EXPECT_NEAR(way.x / way.z, -1 / -3.5f, 0.001f);
    EXPECT_NEAR(way.y / way.z, 0.7f / -3.5f, 0.001f);
}

TEST_F(RendererTest, CamerasDrawTheirLayersIntoTheirTargets) {
    const auto red = AddBox({1, 1.8f, 0}, {1, 1, 1}, {1, 0, 0, 1});
    const auto green = AddBox({-1, 1.8f, 0}, {1, 1, 1}, {0, 1, 0, 1});
    green->layer = 3;
    const auto target = std::make_shared<RenderTarget>(64, 32);
    camera->clear = CameraClear::Color;
    // An alpha of 0 marks the places where nothing was drawn, which look() shows as '-'.
    camera->background = {0, 0, 0, 0};
    camera->object->SetLocalRotation(FromAngles({0, 180, 0}));
    camera->SetTarget(target);
    const auto look = [&] {
        const auto picture = target->Read();
        std::string seen;
        // The middle columns of the left and right halves. The red box at x = 1 appears on the
        // left because the camera looks along -z.
        for (const int x : {16, 48}) {
            const auto* pixel = &picture.pixels[(8 * 64 + x) * 4];
            seen += pixel[3] == 0 ? '-' : pixel[0] > 2 * pixel[1] ? 'R' : 'G';
        }
        return seen;
    };
    RunFrames(1);
    EXPECT_EQ(look(), "RG");
    camera->layers = 1 << 3;
    camera->Render();  // at once
    EXPECT_EQ(look(), "-G");
    // An inactive camera takes no part in frames, so the target keeps its old picture although the
    // layers have changed. Render still draws when it is called directly.
    camera->object->SetActive(false);
    camera->layers = 1;
    RunFrames(1);
    EXPECT_EQ(look(), "-G");
    camera->Render();
    EXPECT_EQ(look(), "R-");
    red->SetEnabled(false);
    camera->Render();
    EXPECT_EQ(look(), "--");
}

TEST_F(RendererTest, MaterialsAreSharedUntilTheyAreCopied) {
    const auto hero = AddHero();
    const auto other = AddHero();
    EXPECT_EQ(hero->Materials()[0], other->Materials()[0]);
    EXPECT_TRUE(hero->Materials()[0]->Has("_MainTex"));
    EXPECT_FALSE(hero->Materials()[0]->Has("_Opacity"));

    // Copied before it is changed, so the 0.25 must not reach the loaded material, which still
    // says 0.5 when it is asked for at the end.
    const auto latent = Share(Material(*Material::Load("materials/latent.material")));
    EXPECT_TRUE(latent->Has("_Opacity"));
    latent->Set("_Opacity", 0.25f);
    latent->Set("_AlbedoTexture", hero->Materials()[0]->GetTexture("_MainTex"));
    hero->SetMaterial(latent);
    EXPECT_EQ(hero->Materials()[0], latent);
    EXPECT_EQ(latent->GetFloat("_Opacity"), 0.25f);
    EXPECT_EQ(Material::Load("materials/latent.material")->GetFloat("_Opacity"), 0.5f);
}

TEST_F(RendererTest, BrokenModelsAreLoggedByNameAndSeen) {
    const TemporaryContent content;
    content.Write("broken.glb", "no model");
    // A broken model still gives a mesh with some size, so it can be seen in the scene.
    EXPECT_GT(Mesh::Load("broken.glb")->radius, 0);
    EXPECT_NE(TakeLoggedErrors().find("broken.glb"), std::string::npos);
    content.Write("broken.material", "_Alpha = much");
    EXPECT_TRUE(Material::Load("broken.material"));
    // The error names the line of the file as well as the file, here the first.
    EXPECT_NE(TakeLoggedErrors().find("broken.material:1"), std::string::npos);
}

}  // namespace
