#include "game/hud/skill_button.h"
#include "game/player/camera_follow_player.h"
#include "tests/game/hud/hud_test.h"
#include "tests/game/weapons/arena_test.h"
#include "tests/player.h"

/// The first match of a gunner.
class MatchTutorialTest : public HudTest {
protected:
    ~MatchTutorialTest() override {
        GameplayUi::IsMoving = CameraFollowPlayer::IsRotating = false;
        GameplayUi::FireButtonsHeld = 0;
        GameplayController::Players.clear();
        *UserSettingManager::Current = {};
    }

    static bool IsUp(const std::string& sign) { return bool(Player::Find("Guide/" + sign)); }
    static bool Comes(const std::string& sign, float seconds = 4) {
        for (; seconds > 0 && !IsUp(sign); seconds -= 0.05f) RunFrames(1, 0.05f);
        return IsUp(sign);
    }
    static bool Goes(const std::string& sign, float seconds = 4) {
        for (; seconds > 0 && IsUp(sign); seconds -= 0.05f) RunFrames(1, 0.05f);
        return !IsUp(sign);
    }
    void MeetEnemy() const {
        const auto enemy = Object::Create("Foe")->Add<StillPlayer>();
        enemy->SetUp("Foe", IPlayerInGameplay::KindRemotePlayer, 2);
        enemy->object->SetPosition(hero->object->Position() + Level(hero->CenterPoint->Forward()) * 8);
        GameplayController::Players["Foe"] = enemy;
    }
    void Use(int skill) const {
        const auto button = Part<SkillButton>("Match/Hero/Skill " + std::to_string(skill));
        button->IsCountingDown = true;
        RunFrames(2);
        button->IsCountingDown = false;
    }
    Player finger;
};

TEST_F(MatchTutorialTest, LeadsFromTheFirstStepToTheLast) {
    EXPECT_TRUE(IsUp("Title"));
    ASSERT_TRUE(Comes("Move"));
    EXPECT_FALSE(IsUp("Title"));
    GameplayUi::IsMoving = true;
    ASSERT_TRUE(Comes("Look"));
    CameraFollowPlayer::IsRotating = true;
    ASSERT_TRUE(Comes("Tips/Spin"));  // nobody does these two
    ASSERT_TRUE(Comes("Tips/Jump"));
    ASSERT_TRUE(Goes("Tips/Jump"));

    RunFrames(20, 0.05f);
    EXPECT_FALSE(IsUp("FireText")) << "there is nobody to shoot at";
    EXPECT_TRUE(IsUp("SkillText2"));
    Use(2);
    MeetEnemy();
    ASSERT_TRUE(Comes("FireText"));
    GameEventHub::Trigger(GameEvent::Local_Player_Die);
    EXPECT_FALSE(IsUp("FireText"));
    ASSERT_TRUE(Comes("FireText")) << "he has not fired yet";
    GameplayUi::FireButtonsHeld = 1;
    ASSERT_TRUE(Goes("FireText"));
    GameplayUi::FireButtonsHeld = 0;

    hero->Hp = 500;
    for (int number = 0; number < 2; ++number) {  // the others, when they are of use
        int skill = 0;
        for (int i = 0; i < 200 && skill == 0; ++i) {
            RunFrames(1, 0.05f);
            for (const int each : {1, 2, 3}) {
                if (IsUp("SkillText" + std::to_string(each))) skill = each;
            }
        }
        ASSERT_NE(skill, 0);
        Use(skill);
        EXPECT_FALSE(IsUp("SkillText" + std::to_string(skill)));
    }

    ASSERT_TRUE(Comes("WheelText"));
    ASSERT_TRUE(Goes("WheelText", 11));  // ignored
    hero->CurrentWeapon->Ammo = 3;
    ASSERT_TRUE(Comes("Tips/Reload"));
    ASSERT_TRUE(Comes("Tips/Change"));
    ASSERT_TRUE(Comes("WheelText")) << "once more for him who has not opened it";
    finger.Press("Weapon Wheel");
    EXPECT_TRUE(Goes("WheelText"));
    finger.Lift();
}

TEST_F(MatchTutorialTest, StaysAwayFromWhoSkipsIt) {
    ASSERT_TRUE(Comes("Move"));
    finger.Tap("Guide/Skip");
    RunFrames(10);
    EXPECT_FALSE(IsUp("Tips"));
    EXPECT_TRUE(UserSettingManager::Current->IsTutorialIngameDone);
    EXPECT_TRUE(UserSettingManager::Current->IsTutorialLobbyAutoMatchDone);
}
