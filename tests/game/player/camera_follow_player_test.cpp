/*
 * Builds the camera rig and a local player in a yard, adds boxes as walls, and measures where the
 * camera goes frame by frame. The hero starts at the origin looking along positive z, so the
 * camera's usual place is at negative z behind him. Several tests bound the change between two
 * frames, since the camera has to glide and not jump. Others end the match or kill the hero, which
 * moves the camera to a closing view. The last group reads the materials of bodies that fade when
 * they are in the way.
 */
#include "game/player/camera_follow_player.h"

#include "engine/draw/skinned_mesh_renderer.h"
#include "engine/object/scene_file.h"
#include "game/core/user_setting_manager.h"
#include "game/data/match_records.h"
#include "game/hud/gameplay_ui.h"
#include "game/player/local_player_controller.h"
#include "game/player/player_body.h"
#include "game/remote/remote_player_controller.h"
#include "tests/game/player/yard_test.h"

/// The view of the local player, who stands in the middle and looks ahead.
class CameraTest : public YardTest {
protected:
    // The rig is built before the player, and the hero is entered as LocalPlayer before he spawns.
    // The half second after the spawn and the full second after the start event let the view come
    // to rest, so tests can begin with exact places.
    CameraTest() {
        player->AV->SAI = 100003;
        BuildFromFile("Gameplay/CameraRig.prefab", World::Scene());
        BuildFromFile("Gameplay/LocalPlayer.prefab", World::Scene());
        camera = CameraFollowPlayer::Instance;
        hero = World::Scene().Find("LocalPlayer")->Get<LocalPlayerController>();
        Gameplay::Current->LocalPlayer = hero;
        hero->SetMaxHp(100);
        hero->SpawnAsync("Lan", {}, {});
        RunFrames(25, 0.02f);
        GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
        RunFrames(50, 0.02f);
    }

    // SpawnAsync is given just the name, so the record with class, team, health and looks has to
    // be in PlayersInRoom before it. The place and the yaw in degrees are passed along directly.
    Ref<RemotePlayerController> AddOther(const std::string& name, int team, Vec3 place, float yaw = 0) {
        const auto data = session->PlayersInRoom[name] = Share<CharacterRecord>();
        data->N = name;
        data->CID = static_cast<std::uint8_t>(ClassType::Gunner);
        data->TI = static_cast<std::uint8_t>(team);
        data->HP = 100;
        data->AV->SAI = 100003;
        BuildFromFile("Gameplay/RemotePlayer.prefab", World::Scene());
        const auto other = World::Scene().Find("RemotePlayer")->Get<RemotePlayerController>();
        Gameplay::Current->Players[name] = other;
        other->SpawnAsync(name, place, {0, yaw, 0});
        RunFrames(25, 0.02f);
        other->object->SetActive(true);
        other->EndSpawnProtection();
        return other;
    }

    Vec3 Eye() const { return camera->mainCamera->object->Position(); }

    Ref<CameraFollowPlayer> camera;
    Ref<LocalPlayerController> hero;
};

TEST_F(CameraTest, TurnsTheHeroAndStaysWithinItsLimits) {
    EXPECT_NEAR(Eye().z, -4.6f, 0.01f);
    // 450 pixels make 90 degrees: the hero then looks along positive x, and the camera moves from
    // z = -4.6 to x = -4.6 behind him.
    camera->OnPlayerRotate(450, 0);  // 0.2 degrees a pixel
    RunFrames(50, 0.02f);
    EXPECT_NEAR(Eye().x, -4.6f, 0.01f);
    EXPECT_NEAR(hero->object->Forward().x, 1, 0.001f);
    // This would be 1000 degrees, but the pitch stops at its limit of 65.
    camera->OnPlayerRotate(0, -5000);
    RunFrames(50, 0.02f);
    EXPECT_NEAR(ToAngles(camera->object->Rotation()).x, 65, 0.1f);

    const Vec3 eye = Eye();
    // Once the match is over, the same turn as before moves neither the hero nor, beyond a small
    // drift, the eye.
    Gameplay::Current->State = GameplayState::GameOver;  // without a result, as when it is cancelled
    camera->OnPlayerRotate(450, 0);
    RunFrames(5, 0.02f);
    EXPECT_NEAR(hero->object->Forward().x, 1, 0.001f);
    EXPECT_LT(Length(Eye() - eye), 0.1f);
}

TEST_F(CameraTest, ComesNearerBeforeAWall) {
    // The wall reaches from z = -3 to -2. The camera stops at -1.87, a little before the near face
    // and not in it.
    AddBox({0, 1.5f, -2.5f}, {10, 3, 1});
    RunFrames(1, 0.02f);
    EXPECT_NEAR(Eye().z, -1.87f, 0.01f);
}

TEST_F(CameraTest, PassesBuntingWithWhoeverFlies) {
    // The same wall as in the test above, but in the Scenery layer. A flying hero's camera ignores
    // it and stays beyond z = -4; for one who stands it is an obstacle like any other.
    AddBox({0, 1.5f, -2.5f}, {10, 3, 1}, MatchLayer::Scenery);
    for (const bool flies : {true, false}) {
        hero->CurrentFlyState = flies ? FlyState::Fly_End : FlyState::Idle;
        RunFrames(1, 0.02f);
        EXPECT_EQ(Eye().z < -4, flies);
    }
}

TEST_F(CameraTest, GlidesPastCornersAndPillars) {
    // The side of the house is at x = 0.5, half a unit from the hero's path, so the camera comes
    // out of its narrow side at z = 2 while he walks on.
    AddBox({1.5f, 2, -3}, {2, 4, 10});  // a house at his right, up to z = 2
    AddBox({1, 2, 7}, {0.4f, 4, 0.4f});
    AddBox({0, 1.75f, 11}, {0.3f, 1, 0.3f}, MatchLayer::Scenery);  // a lantern over his way
    AddBox({0, 1.9f, 18}, {6, 0.4f, 1.5f}, MatchLayer::Scenery);   // an awning
    RunFrames(60, 1 / 60.f);
    player->RS = 4;
    hero->SetMoveInput(0, 1);
    // Starts above any distance the camera is expected to have, so the first frame replaces it.
    float nearest = 10;
    for (int i = 0; i < 340; ++i) {
        // Measured from the hero, so that his own steps do not count and what is left is the
        // camera's movement towards or around him.
        const Vec3 before = Eye() - hero->object->Position();
        RunFrames(1, 1 / 60.f);
        const Vec3 now = Eye() - hero->object->Position();
        // Checked in every frame: a jump that is made good a frame later would be missed by
        // looking at the end alone.
        ASSERT_LT(Length(now - before), 0.3f) << "with the hero at " << hero->object->Position().z;
        nearest = std::min(nearest, -now.z);
    }
    // Makes sure that he did get past the awning, which ends at z = 18.75; had he been stuck, the
    // checks above would have tested little.
    EXPECT_GT(hero->object->Position().z, 24);
    EXPECT_GT(nearest, 2) << "he stays in view";
}

// He himself is at the new height at once.
TEST_F(CameraTest, GlidesOverStepsWithTheHero) {
    constexpr float height = 0.25f;
    AddBox({0, height / 2, 3}, {10, height, 4});  // from z = 1 to 5
    player->RS = 4;
    hero->SetMoveInput(0, 1);
    // The visible body is an object of its own below the hero. It glides over the step while the
    // hero's own position changes at once.
    const auto& body = hero->animationController->object;
    float highest = 0;
    for (int i = 0; i < 120; ++i) {
        const float eye = Eye().y, seen = body->Position().y;
        RunFrames(1, 1 / 60.f);
        ASSERT_LT(std::abs(Eye().y - eye), 0.06f) << "with the hero at " << hero->object->Position().z;
        // Body and eye rise by the same amount in each frame, or the hero would seem to bob in the
        // picture.
        ASSERT_NEAR(body->Position().y - seen, Eye().y - eye, 0.001f);
        highest = std::max(highest, body->Position().y);
    }
    // The body must still reach the full height of the step, and be back on the ground after it.
    EXPECT_NEAR(highest, height, 0.01f);
    EXPECT_GT(hero->object->Position().z, 6);
    EXPECT_NEAR(body->Position().y, 0, 0.001f);
}

TEST_F(CameraTest, ABlowBesideAWallDoesNotThrowItOntoTheHero) {
    // The wall's face is at x = 0.5, close beside the hero. The two seconds after it let the
    // camera settle, so that the usual distance is taken with the wall there.
    AddBox({1.5f, 2, 0}, {2, 6, 30});
    RunFrames(100, 0.02f);
    const float usual = -Eye().z;
    // Six blows, each followed for 1.2 seconds. The shaking may push the camera against the wall,
    // but must not bring it more than half a unit nearer.
    for (int blow = 0; blow < 6; ++blow) {
        camera->Shake(CameraFollowPlayer::ShakeByBlow, 1);
        for (int i = 0; i < 60; ++i) {
            RunFrames(1, 0.02f);
            ASSERT_GT(-Eye().z, usual - 0.5f);
        }
    }
}

TEST_F(CameraTest, ShowsTheFaceOfTheHeroAtTheEndAndNoWall) {
    // One round with the wall behind the hero and one with it before him, where the camera wants
    // to go to see his face.
    for (const float wall : {-1.f, 1.f}) {
        const auto box = AddBox({0, 1.5f, wall}, {10, 3, 1});
        RunFrames(1, 0.02f);
        Gameplay::Current->State = GameplayState::GameOver;
        GameEventHub::Trigger(GameEvent::Gameplay_Over);
        for (int i = 0; i < 150; ++i) {
            RunFrames(1, 0.02f);
            // The line from the hero to the eye must be free in each frame of the way round, not
            // just at its end.
            ASSERT_FALSE(Physics::CastLine(hero->FirePoint->Position(), Eye(), {.layers = 1}));
        }
        const Vec3 way = Level(Eye() - hero->object->Position());
        EXPECT_GT(Length(way), 2.5f) << "with a wall at " << wall;
        // The level way to the eye, measured along the hero's view: a positive value means that
        // the camera is in front of him.
        EXPECT_GT(Dot(way, hero->object->Forward()), 2.5f) << "with a wall at " << wall;
        // The wall goes at once, and the state and the binding are restored, so that the second
        // round starts from the ordinary view.
        box->object->DestroyNow();
        Gameplay::Current->State = GameplayState::Playing;
        camera->BindLocalPlayer();
    }
}

TEST_F(CameraTest, ShowsTheHeroAlsoWhenHeComesDownBeforeAWallAtTheEnd) {
    AddBox({0, 1.5f, 1}, {10, 3, 1});
    // The wall is 3 high, so from 5 up the view ahead is free when the match ends. It is blocked
    // when he has come down, and the camera has to find a new place by then.
    hero->object->SetPosition({0, 5, 0});
    RunFrames(1, 0.02f);
    Gameplay::Current->State = GameplayState::GameOver;
    GameEventHub::Trigger(GameEvent::Gameplay_Over);
    RunFrames(200, 0.02f);
    EXPECT_LT(hero->object->Position().y, 0.5f);
    EXPECT_GT(Length(Level(Eye() - hero->object->Position())), 2.5f);
}

TEST_F(CameraTest, ShowsAllOfTheHeroAtTheEndAlsoBehindACrate) {
    AddBox({0, 0.3f, 1}, {1, 0.6f, 0.6f});
    Gameplay::Current->State = GameplayState::GameOver;
    GameEventHub::Trigger(GameEvent::Gameplay_Over);
    RunFrames(150, 0.02f);
    // The line starts 0.2 above the hero's position, below the crate's top at 0.6. A camera that
    // sees just his upper part would fail here.
    EXPECT_FALSE(Physics::CastLine(hero->object->Position() + Vec3{0, 0.2f, 0}, Eye(), {.layers = 1}));
    EXPECT_GT(Dot(Level(Eye() - hero->object->Position()), hero->object->Forward()), 2.5f);
}

TEST_F(CameraTest, ShowsTheFaceOfTheKillerBesideTheInterface) {
    // Turned by 90 degrees, the killer faces the wall, whose near side is at x = 7, one unit from
    // him. There is little room to see his face from the front.
    const auto killer = AddOther("Ann", 2, {6, 0, 0}, 90);
    AddBox({7.5f, 1.5f, 0}, {1, 3, 30});  // he stands before a wall and looks at it
    // The killer is set before the deadly hit, since that hit starts the view of him.
    Gameplay::Current->LocalPlayerKiller = killer;
    PlayerHitNews hit;
    hit.HP = 0;
    hero->TakeHit(hit, killer, true);
    RunFrames(150, 0.02f);
    const Vec3 face = killer->FirePoint->Position() + Vec3{0, 0.2f, 0} - Eye();
    // Turns the way to the face into the camera's own axes: z is the depth, x to the right, y up.
    // Divided by the depth, they give the place in the picture, here -0.2 to the left and -0.13
    // below the middle.
    const Vec3 seen = Inverse(camera->mainCamera->object->Rotation()) * face;
    EXPECT_GT(seen.z, 2);
    EXPECT_NEAR(seen.x / seen.z, -0.2f, 0.05f);
    EXPECT_NEAR(seen.y / seen.z, -0.13f, 0.05f);
}

TEST_F(CameraTest, GlidesOutOfTheWayOfAKillerWhoRunsPastAWall) {
    const auto killer = AddOther("Ann", 2, {0, 0, -6}, 90);
    // The wall begins at z = 0 beside his path, at x = 0.9, so it comes between him and the
    // camera's place halfway through the run.
    AddBox({1.4f, 1.5f, 10}, {1, 3, 20});
    Gameplay::Current->LocalPlayerKiller = killer;
    PlayerHitNews hit;
    hit.HP = 0;
    hero->TakeHit(hit, killer, true);
    RunFrames(75, 0.02f);
    // His controller is switched off so that it does not move him away from the places set below.
    killer->SetEnabled(false);  // led by hand
    // Steps of 0.1 in frames of 0.02 seconds make a run of 5 units a second.
    for (float z = -6; z < 6; z += 0.1f) {
        const Vec3 before = Eye(), ahead = camera->mainCamera->object->Forward();
        killer->object->SetPosition({0, 0, z});
        RunFrames(1, 0.02f);
        ASSERT_LT(Length(Eye() - before), 1.2f) << "at " << z;
        // A dot product above 0.95 allows a turn of about 18 degrees in one frame.
        ASSERT_GT(Dot(camera->mainCamera->object->Forward(), ahead), 0.95f) << "at " << z;
    }
}

TEST_F(CameraTest, SeesThroughAKillerWhoseFaceWouldHideEverything) {
    const auto killer = AddOther("Ann", 2, {0, 0, -6});
    PlayerHitNews hit;
    hit.HP = 0;
    hero->TakeHit(hit, killer, true);
    // Calls ClearView directly with an eye at the given distance from the face. At 0.6 he is
    // mostly clear; at 1.3 he is solid again.
    const auto solidity = [&](float distance) {
        const Vec3 face = killer->FirePoint->Position() + Vec3{0, 0.2f, 0};
        killer->ClearView(face + Vec3{distance, 0, 0}, face + Vec3{distance, 0, 0});
        return killer->object->Get<PlayerBody>()->highlightEffect->intensity;
    };
    EXPECT_LT(solidity(0.6f), 0.4f);
    EXPECT_EQ(solidity(1.3f), 1);
}

TEST_F(CameraTest, SeesThroughFriendsButNotThroughFoes) {
    Gameplay::Current->LocalTeamId = 1;
    // Each call brings in a new player, reads his intensity after one frame and removes him at
    // once, so that he does not stand in the way of the next. An intensity of 1 is solid and 0 is
    // unseen.
    const auto solidity = [&](int team, Vec3 place) {
        const auto other = AddOther("Ann", team, place);
        RunFrames(1, 0.02f);
        const float intensity = other->object->Get<PlayerBody>()->highlightEffect->intensity;
        other->object->DestroyNow();
        return intensity;
    };
    // At the same place between the eye and the hero, a friend fades to 0.2 but a foe just to 0.6,
    // so that he can still be made out.
    EXPECT_NEAR(solidity(1, {0.2f, 0, -1}), 0.2f, 0.01f);
    EXPECT_NEAR(solidity(2, {0.2f, 0, -1}), 0.6f, 0.01f);
    EXPECT_EQ(solidity(2, {0, 0, 0.7f}), 1) << "before the hero";
    // Close to the eye even a foe fades further, as he would fill the picture.
    EXPECT_LT(solidity(2, {0.9f, 1, -4.2f}), 0.4f) << "at the eye";
    EXPECT_LT(solidity(1, {1.2f, 0, -3.6f}), 0.5f) << "a head beside the eye";
    EXPECT_EQ(solidity(1, {4, 0, -2}), 1) << "aside";
    // Comes last because it changes the rule for the calls after it: a friend in the way of the
    // closing view disappears wholly.
    Gameplay::Current->State = GameplayState::GameOver;
    EXPECT_EQ(solidity(1, {0.8f, 0, -1}), 0) << "in the last picture";
}

TEST_F(CameraTest, SeesWhatTheHeroAimsAt) {
    // With nothing in sight the hit is empty, which callers have to test before they use its
    // point.
    EXPECT_FALSE(Gameplay::Current->AimHit);
    AddBox({0, 1.5f, 10.5f}, {10, 3, 1});
    RunFrames(1, 0.02f);
    ASSERT_TRUE(Gameplay::Current->AimHit);
    // The wall's near face is at z = 10 and the eye at -4.6, which makes 14.6. The distance is
    // counted from the eye and not from the hero.
    EXPECT_NEAR(Gameplay::Current->AimHit.distance, 14.6f, 0.01f);
    EXPECT_NEAR(camera->RaycastAim({0, 1.4f, 5}).z, 10, 0.01f);
}

TEST_F(CameraTest, AimsAlsoAtWhatStandsRightBesideTheHero) {
    // The box begins at z = 0.3 and x = 0.6, so what the eye sees in the middle may lie almost
    // beside the hand.
    AddBox({1, 2, 1}, {0.8f, 4, 1.4f});
    RunFrames(50, 0.02f);
    const Vec3 hand = hero->FirePoint->Position(), way = Gameplay::Current->AimHit.point - hand;
    // Makes sure that the case is the hard one: the point aimed at is less than half a unit ahead
    // of the hand.
    ASSERT_LT(way.z, 0.5f);
    // The results are compared as directions with the way from the hand to the aimed point; 0.99
    // allows about 8 degrees. A shot sent straight ahead instead would pass the target.
    EXPECT_GT(Dot(Unit(camera->GetAimTargetPoint(hand, 30, -9.81f)), Unit(way)), 0.99f) << "a rocket";
    EXPECT_GT(Dot(Unit(camera->GetAimPointFrom(hand)), Unit(way)), 0.99f) << "a grenade";
}

TEST_F(CameraTest, AScopeShowsWhatLayInTheMiddleBefore) {
    AddBox({0, 1.5f, 15}, {30, 20, 1});
    RunFrames(50, 0.02f);
    const Vec3 aim = Gameplay::Current->AimHit.point;
    // In, out and in again, each with a second to settle, so that an offset that adds up with each
    // change would show.
    for (const bool isScoped : {true, false, true}) {
        camera->SetZoom(isScoped);
        RunFrames(50, 0.02f);
        EXPECT_LT(Length(Gameplay::Current->AimHit.point - aim), 0.05f) << isScoped;
    }
}

TEST_F(CameraTest, LeavesTheScopeOfWhoDiesWithoutGoingThroughHim) {
    camera->SetZoom(true);
    RunFrames(50, 0.02f);
    // He dies while the scope is still up, and it is left after that. One frame later the eye must
    // already be more than 3 units away; gliding back would lead it through his body.
    hero->TakeHit(PlayerHitNews{.HP = 0}, nullptr, true);
    camera->SetZoom(false);
    RunFrames(1, 0.02f);
    EXPECT_GT(Length(Eye() - hero->CenterPosition()), 3);
}

TEST_F(CameraTest, SeesThroughWhoDiesWithHisBackToAWall) {
    // The material has the DITHERED switch while the body is seen through, so its absence means
    // solid.
    const auto isSolid = [&] {
        const auto& skin = *hero->object->GetBelow<SkinnedMeshRenderer>()->Materials().at(0);
        return skin.switches.find("DITHERED") == skin.switches.npos;
    };
    hero->EndSpawnProtection();
    hero->TakeHit(PlayerHitNews{.HP = 0}, nullptr, true);
    RunFrames(1, 0.02f);
    EXPECT_TRUE(isSolid());
    // The wall's face is half a unit behind him and presses the camera against his back. Death
    // alone did not make him clear, as the check before shows.
    AddBox({0, 1.5f, -1}, {10, 3, 1});
    RunFrames(1, 0.02f);
    EXPECT_FALSE(isSolid());
}

TEST_F(CameraTest, SeesThroughAPaintedWeaponAsItIsPainted) {
    const auto weapon = Object::Create("Weapon")->Add<MeshRenderer>();
    // Works on a copy, so that the colour set here does not get into the loaded material that
    // others share.
    const auto paint = Share(*Material::Load("materials/weapon_skin.material"));
    paint->Set("_R_Color_Skin", Color{1, 0, 1, 1});
    weapon->SetMaterial(paint);
    const auto fade = hero->object->GetBelow<FadeInOut>();
    // The fade is told which renderers to handle before the opacity is set, so that it reaches the
    // weapon.
    fade->SetRenderers({weapon});
    fade->SetOpacity(0.5f);
    const auto& seen = *weapon->Materials().at(0);
    // The fading material keeps the switches of the paint and gains DITHERED. The colour has to be
    // carried over too, and the texture goes from _MainTex to _AlbedoTexture, or the weapon would
    // change its look while it fades.
    EXPECT_EQ(seen.switches, "LIT PATTERN DITHERED");
    EXPECT_EQ(seen.GetColor("_R_Color_Skin"), (Color{1, 0, 1, 1}));
    EXPECT_EQ(seen.GetTexture("_AlbedoTexture"), paint->GetTexture("_MainTex"));
    EXPECT_EQ(seen.GetFloat("_Opacity"), 0.5f);
}

TEST_F(CameraTest, ShowsNothingOfAHeadThatItIsPressedInto) {
    hero->EndSpawnProtection();
    // The walls are 0.4 behind and beside him, and the awning begins 0.3 above his fire point. The
    // camera has nowhere to go but to his head, and there an opacity of 0 keeps its inside out of
    // the picture.
    AddBox({0, 1.5f, -0.9f}, {10, 3, 1});  // below an awning, with walls behind and beside him
    AddBox({0.9f, 1.5f, 0}, {1, 3, 10});
    AddBox({0, hero->FirePoint->Position().y + 0.8f, 0}, {10, 1, 10}, MatchLayer::Scenery);
    RunFrames(1, 0.02f);
    EXPECT_LT(Length(Eye() - hero->FirePoint->Position()), 0.5f);
    EXPECT_EQ(hero->object->GetBelow<SkinnedMeshRenderer>()->Materials().at(0)->GetFloat("_Opacity"), 0);
}

TEST_F(CameraTest, IsSteeredTheShortWay) {
    // 1750 pixels at 0.2 degrees are 350 degrees. From there the way to 20 is 30 degrees on
    // through the full circle, and not 330 back.
    camera->OnPlayerRotate(350 * 5, 0);
    camera->SteerTowards({10, 20, 0}, 1);
    RunFrames(100, 0.02f);
    EXPECT_NEAR(ToAngles(camera->object->Rotation()).y, 20, 0.1f);
    EXPECT_NEAR(ToAngles(camera->object->Rotation()).x, 10, 0.1f);
    // The hero is turned along with the camera: the cosine of 20 degrees is 0.94.
    EXPECT_NEAR(hero->object->Forward().z, 0.94f, 0.01f);
}
