/*
 * Loads the hero models from the content folder and plays the game's animators on them, checking
 * poses by the height and position of a few joints. Make builds a hero with a component that
 * counts footsteps, and Heroes lists the models found on disk. Time advances in fixed frames, so
 * the number of frames decides which moment of an animation is looked at.
 */
#include <filesystem>

#include "engine/animation/model_animator.h"
#include "tests/world_test.h"

// Receives the footsteps that the running animation calls out by method name, and counts them.
class Feet : public Component {
public:
    void PlaySoundPlayerRun() { ++steps; }
    int steps = 0;
};
COMPONENT(Feet, PlaySoundPlayerRun)

/// Every hero in content/ moves by both of the game's animators.
class HeroesTest : public WorldTest {
protected:
    Ref<ModelAnimator> Make(const std::string& hero, const char* controller) {
        auto body = Object::Create(hero);
        // Kept inactive while it is put together, so that the animator starts with its model, its
        // controller and the joints it is to move.
        body->SetActive(false);
        body->Add<Feet>();
        auto animator = body->Add<ModelAnimator>();
        animator->model = "models/characters/" + hero;
        animator->controller = std::string("models/characters/") + controller;
        for (const char* joint : {"socket_hand.R", "head", "foot.L"}) Object::Create(joint, body);
        body->SetActive(true);
        return animator;
    }
    static std::vector<std::string> Heroes() {
        std::vector<std::string> names;
        for (const auto& file : std::filesystem::directory_iterator(contentFolder + "/models/characters")) {
            const auto name = file.path().filename().string();
            // This also matches "female", since that word contains "male".
            if (name.find("male") != name.npos) names.push_back(name);
        }
        return names;
    }
};

TEST_F(HeroesTest, StandRunAndDie) {
    // Without this count a missing or half-empty folder would let the loop below pass with little
    // or nothing checked.
    ASSERT_EQ(Heroes().size(), 18u);
    for (const auto& hero : Heroes()) {
        const auto animator = Make(hero, "match.animator");
        const auto height = [&](const char* joint) { return animator->object->Find(joint)->Position().y; };
        RunFrames(3, 0.02f);
        EXPECT_GT(height("head"), 0.8f) << hero;
        EXPECT_GT(animator->object->Find("socket_hand.R")->Position().z, 0.1f) << hero << " looks forward";
        animator->Set("IsMoving");
        // 21 frames of 0.02 s are 0.42 s, in which both feet touch the ground once.
        RunFrames(21, 0.02f);
        EXPECT_EQ(animator->Current(0), "Run");
        EXPECT_EQ(animator->object->Get<Feet>()->steps, 2) << "in one round of the run";
        animator->Play("Shoot Default", 1);
        RunFrames(2, 0.02f);
        EXPECT_EQ(animator->Current(1), "Shoot Default");
        // The style is set before the death itself, so that it is known when the death begins.
        animator->Set("StyleDeathId", 5);
        animator->Set("IsDeath");
        RunFrames(100, 0.02f);
        EXPECT_LT(height("head"), 0.5f) << hero << " lies";
        EXPECT_EQ(animator->Current(2), "Dead");
    }
}

TEST_F(HeroesTest, PoseInTheLobby) {
    const auto animator = Make("gunner_female.glb", "lobby.animator");
    for (const char* state :
         {"Change Weapon", "RankingAnim", "Game Over", "Pose1_Screenshot", "Pose6_Screenshot"}) {
        animator->Play(state);
        RunFrames(2, 0.02f);
        // The comparison serves as the layer number: "Change Weapon" plays on layer 1, the other
        // states on layer 0.
        EXPECT_EQ(animator->Current(std::string_view(state) == "Change Weapon"), state);
    }
}
