/*
 * Puts a character model with its match animator on a bare object, calls the animation controller
 * as a match would and reads back states, parameters and joint positions from the animator. One
 * part compares the blend choices in the animator files with the weapons of the catalogue, so a
 * new weapon without clips is noticed. The others check speeds, transitions and the pose in
 * flight. Layer 0 carries the body, layer 1 the arms and layer 3 the final blow.
 */
#include "game/player/player_gameplay_animation_controller.h"

#include "engine/data/value_text.h"
#include "game/data/match_result_records.h"
#include "rules/catalogue.h"
#include "tests/temporary_content.h"
#include "tests/world_test.h"

// Hears what the clips of a match call.
class ClipListener : public Component {
public:
    void PlaySoundPlayerRun() {}
    void IK_SetWeight(float) {}
    void DoAnimationCallback(int) {}
    void DoCheckConditionCallBackOnMelee(int) {}
    void EnableRopeFollowArrow(int) {}
};
// The methods are listed by name so that the calls from the clips find a receiver on the body;
// their empty bodies are enough.
COMPONENT(ClipListener, PlaySoundPlayerRun, IK_SetWeight, DoAnimationCallback,
          DoCheckConditionCallBackOnMelee, EnableRopeFollowArrow)

class AnimationControllerTest : public WorldTest {
protected:
    AnimationControllerTest() {
        const auto body = Object::Create("body");
        // The body stays inactive until its components are complete. Otherwise they could start
        // before the model, the animator file and the controller's reference are set.
        body->SetActive(false);
        body->Add<ClipListener>();
        animator = body->Add<ModelAnimator>();
        animator->model = "models/characters/gunner_male.glb";
        animator->controller = "models/characters/match.animator";
        const auto controller = body->Add<PlayerGameplayAnimationController>();
        // The field is filled through the member list, as from a scene file, with "." standing for
        // the body itself.
        FieldFromText("animatorController", ".", controller->Members(), &*controller, &*body);
        body->SetActive(true);
        player = controller;
        RunFrames(1, 0.02f);
    }

    /// Without one the arms would take the clip of another weapon.
    void ExpectOwnClips(SubItemType weapon) const {
        // Loads whatever file the animator names at the moment, so the same check serves for the
        // match and for the lobby.
        const auto controller = LoadController(animator->controller, animator->model);
        const int parameter = controller->FindParameter("Weapon_ID");
        // The counter runs along with the layers, because the animator is asked for its current
        // state by layer number.
        for (int i = 0; const auto& layer : controller->layers) {
            const auto& state = layer.states.at(layer.Find(animator->Current(i++)));
            const auto isOwn = [&](const auto& choice) {
                return choice.point.x == animator->Get("Weapon_ID");
            };
            // A state whose motion does not blend by Weapon_ID looks the same with each weapon and
            // needs no clip of its own.
            if (std::ranges::count(state.motion.parameters, parameter) == 0) continue;
            EXPECT_TRUE(std::ranges::any_of(state.motion.choices, isOwn))
                << animator->controller << " has no " << NameOf(weapon) << " in " << state.name;
        }
    }

    Ref<ModelAnimator> animator;
    Ref<PlayerGameplayAnimationController> player;
};

TEST_F(AnimationControllerTest, EveryWeaponOfTheTablesHasItsClips) {
    const Catalogue catalogue;
    // Many items share a sub type; the set keeps one of each, so no weapon is played twice.
    std::set<SubItemType> weapons;
    for (const auto& [id, item] : catalogue.items) {
        if (item->IT == static_cast<int>(MainItemType::Weapons))
            weapons.insert(SubTypeOf(MainItemType::Weapons, item->IST));
    }
    for (const auto weapon : weapons) {
        player->SetCharacterWeapon(1, weapon, 0, false);
        ExpectOwnClips(weapon);
        for (const auto* state : {"Hold", "Aim"}) {
            animator->Play(state, 1);
            ExpectOwnClips(weapon);
        }
        player->PlayReload(weapon, 1);
        ExpectOwnClips(weapon);
        // The number of the blow can choose another state: with a knife, 2 leads to the final blow
        // on layer 3 instead of the usual one.
        for (const int times : {1, 2}) {
            player->PlayShoot(weapon, true, times, 1, 0);
            ExpectOwnClips(weapon);
        }
        // Clears states and parameters, so that the next weapon cannot pass with what the last one
        // left behind.
        animator->Reset();
    }
    animator->SetController("models/characters/lobby.animator");
    for (const auto weapon : weapons) {
        player->SetCharacterWeapon(1, weapon, 0, false);
        ExpectOwnClips(weapon);
    }
}

// The rows run on one player without a reset, and the knife must stay last, since the calls after
// the loop repeat its shot.
TEST_F(AnimationControllerTest, ShotsHaveTheirSpeedStateAndCount) {
    struct Case {
        SubItemType weapon;
        int style, times;
        float interval;
        const char* parameter;
        float speed;
        std::string_view state;  // of the arms, or of the final blow
        int layer;
        float count;
    };
    for (const auto& [weapon, style, times, interval, parameter, speed, state, layer, count] : {
             // Five shots are passed, yet Shoot_Times stays 0: among these rows only the knife
             // counts its blows.
             Case{SubItemType::SMG, 0, 5, 0.1f, "Parameter_Shoot_Speed", 2, "Shoot Default", 1, 0},
             Case{SubItemType::Bow, 0, 1, 0.5f, "Parameter_Reload_Speed", 2, "Shoot Bow", 1, 0},
             Case{SubItemType::Rpg, 0, 1, 3.25f, "Parameter_Reload_Speed", 1, "Shoot Rpg", 1, 0},
             Case{SubItemType::Knife, 0, 1, 0.5f, "Parameter_Shoot_Speed", 1.334f, "Shoot Default", 1, 1},
             Case{SubItemType::Knife, 0, 2, 0.5f, "Parameter_Shoot_Speed", 1.334f, "Shoot Final", 3, 2},
         }) {
        EXPECT_TRUE(player->PlayShoot(weapon, true, times, interval, style));
        EXPECT_NEAR(animator->Get(parameter), speed, 1e-3f) << state;
        EXPECT_EQ(animator->Current(layer), state);
        EXPECT_EQ(animator->Get("Shoot_Times"), count) << state;
    }
    // The 9 is a mark. It is still there after the same shot with interval 0, so such a call
    // leaves the speed alone.
    animator->Set("Parameter_Shoot_Speed", 9);
    EXPECT_TRUE(player->PlayShoot(SubItemType::Knife, true, 1, 0, 0));  // the last kind of shot again
    EXPECT_EQ(animator->Get("Parameter_Shoot_Speed"), 9);
    EXPECT_FALSE(player->PlayShoot(SubItemType::Knife, false, 0, 1, 0));
    EXPECT_EQ(animator->Get("IsShooting"), 0);
}

TEST_F(AnimationControllerTest, HandsDoNotLeap) {
    // A reference to the living pose, which changes as frames run; the position before the act is
    // therefore copied into a vector.
    const auto& pose = *animator->CurrentPose();
    const int hand = pose.skeleton.FindJoint("hand.L");
    const auto way = [&](auto&& act) {
        player->SetCharacterWeapon(1, SubItemType::SMG, 0, false);
        // Two seconds let the blend into the SMG's pose end, so that the distance measured
        // afterwards comes from the act alone.
        RunFrames(100, 0.02f);
        const Vec3 before = pose[hand].position;
        act();
        RunFrames(1, 0.01f);
        return Length(pose[hand].position - before);
    };
    EXPECT_LT(way([&] { player->SetCharacterWeapon(1, SubItemType::Bow, 0, false); }), 0.05f);
    EXPECT_LT(way([&] { player->PlayReload(SubItemType::SMG, 2); }), 0.05f);
    EXPECT_LT(way([&] { player->PlayShoot(SubItemType::Bow, true, 1, 1, 0); }), 0.1f);
}

TEST_F(AnimationControllerTest, ShootsUprightInFlight) {
    player->SetCharacterWeapon(2, SubItemType::Machinegun, 0, true);
    player->SetFlyState(FlyState::Fly_Forward, 0, 0);
    RunFrames(5, 0.1f);
    EXPECT_EQ(animator->Current(0), "Fly Forward");
    EXPECT_EQ(animator->Current(1), "Nothing");
    // The fly state remains Fly_Forward. Shooting alone brings the body upright, and when it ends
    // the body lies down again without another call.
    player->PlayShoot(SubItemType::Machinegun, true, 0, 1, 0);
    RunFrames(3, 0.1f);
    EXPECT_EQ(animator->Current(0), "Fly Down");
    EXPECT_EQ(animator->Current(1), "Shoot Default");
    player->PlayShoot(SubItemType::Machinegun, false, 0, 1, 0);
    RunFrames(5, 0.1f);
    EXPECT_EQ(animator->Current(0), "Fly Forward");
    EXPECT_EQ(animator->Current(1), "Nothing");
}

TEST_F(AnimationControllerTest, RollsAndTakesOffAlsoRightAfterALanding) {
    // The failed assertion in here would leave just this lambda, not the test that calls it.
    const auto land = [&] {
        animator->Play("Fall");
        RunFrames(2, 0.02f);
        ASSERT_EQ(animator->Current(0), "Land");
    };
    land();
    player->SetSpinning(true, 0);
    // Two frames are 0.04 seconds, so the roll has to break off the landing instead of waiting for
    // its end.
    RunFrames(2, 0.02f);
    EXPECT_EQ(animator->Current(0), "Spin");
    player->SetSpinning(false, 0);
    land();
    player->SetFlyState(FlyState::Fly_Up, 0, 0);
    RunFrames(2, 0.02f);
    EXPECT_EQ(animator->Current(0), "Fly Up");
}

TEST_F(AnimationControllerTest, AimsABowUprightInFlight) {
    player->SetCharacterWeapon(12, SubItemType::Bow, 0, true);
    player->SetFlyState(FlyState::Fly_Forward, 0, 0);
    RunFrames(5, 0.1f);
    for (const bool aims : {true, false}) {
        player->SetAiming(aims);
        RunFrames(5, 0.1f);
        EXPECT_EQ(animator->Current(0), aims ? "Fly Down" : "Fly Forward");
        EXPECT_EQ(animator->Current(1), aims ? "Aim" : "Nothing");
    }
}

TEST_F(AnimationControllerTest, RunsInStepsOf45Degrees) {
    struct Case {
        float x, z, moveX, moveZ;
    };
    // Length does not matter, and the angle goes to the nearest step: (0, -2) gives (0, -1), and
    // (-1, 0.1), about 174 degrees, goes to 180 and gives (-1, 0).
    for (const auto& [x, z, moveX, moveZ] : {Case{1, 1, 0.707f, 0.707f}, Case{0, -2, 0, -1},
                                             Case{-1, 0.1f, -1, 0}, Case{-3, -3, -0.707f, -0.707f}}) {
        // The direction is approached gradually, so two seconds pass before it is compared.
        for (int i = 0; i < 100; ++i) {
            player->SetMoving(true, x, z, 3);
            RunFrames(1, 0.02f);
        }
        EXPECT_NEAR(animator->Get("Move_X"), moveX, 0.01f);
        EXPECT_NEAR(animator->Get("Move_Z"), moveZ, 0.01f);
    }
    player->SetMoving(false, 0, 0, 3);
    EXPECT_EQ(animator->Get("Parameter_Move_Speed"), 1);
}

TEST_F(AnimationControllerTest, ReloadsTakeTheirTimeAndMatchesEnd) {
    player->PlayReload(SubItemType::Sniper, 5.534f);
    // At half speed a clip takes twice its length, so 5.534 seconds are filled by 2.767 seconds of
    // motion.
    EXPECT_NEAR(animator->Get("Parameter_Reload_Speed"), 0.5f, 1e-3f);
    EXPECT_EQ(animator->Current(1), "Reload Ammo");
    animator->Play("Shoot Default", 1);
    player->PlayReload(SubItemType::Bow, 2);  // its shot carries the reload
    EXPECT_EQ(animator->Current(1), "Shoot Default");

    MatchResultNews result;
    result.W = MatchWinner::Team_Win_2;
    // The first argument is the own team. With team 2 as the winner, team 2 gets 0 and team 1 gets
    // 2; a draw gives 1.
    player->PlayGameOver(2, result);
    EXPECT_EQ(animator->Get("Game_Over"), 0);
    player->PlayGameOver(1, result);
    EXPECT_EQ(animator->Get("Game_Over"), 2);
    result.W = MatchWinner::Draw;
    player->PlayGameOver(1, result);
    EXPECT_EQ(animator->Get("Game_Over"), 1);
}
