/*
 * Plays a first match against the tutorial's signs: a test sets the state that the HUD would set,
 * such as IsMoving or FireButtonsHeld, runs frames and sees which sign under "Guide" comes or
 * goes. Time passes in small steps, so the limits in the helpers are game seconds. The signs come
 * one after another, and a step that is left out would hold up or change the ones after it. The
 * settings are shared by the whole program and are reset after each test.
 */
#include "engine/canvas/canvas_scaler.h"
#include "engine/draw/screen.h"
#include "engine/sound/audio_source.h"
#include "game/hud/hud_layout.h"
#include "game/hud/indicator_controller.h"
#include "game/hud/skill_button.h"
#include "game/offline/tutorial_controller.h"
#include "game/player/camera_follow_player.h"
#include "game/ui/ui_manager.h"
#include "tests/game/hud/hud_test.h"
#include "tests/game/weapons/arena_test.h"
#include "tests/player.h"

/// The first match of a gunner.
class MatchTutorialTest : public HudTest {
protected:
    ~MatchTutorialTest() override { *UserSettingManager::Current = {}; }

    static bool IsUp(const std::string& sign) { return bool(Player::Find("Guide/" + sign)); }
    // Waits in steps of 0.05 s, so the usual 4 seconds are about 80 frames, and stops as soon as
    // the sign is there. The last look after the loop counts a sign that came in the final frame.
    static bool Comes(const std::string& sign, float seconds = 4) {
        for (; seconds > 0 && !IsUp(sign); seconds -= 0.05f) RunFrames(1, 0.05f);
        return IsUp(sign);
    }
    static bool Goes(const std::string& sign, float seconds = 4) {
        for (; seconds > 0 && IsUp(sign); seconds -= 0.05f) RunFrames(1, 0.05f);
        return !IsUp(sign);
    }
    // Looks through the clips the guide's source lists as one-shots, by full path: "fire" is
    // sought as "sounds/guide/en_fire.ogg".
    static bool Hears(const std::string& clip) {
        const auto clips = Player::Find("Guide")->Get<AudioSource>()->OneShots();
        return std::ranges::find(clips, "sounds/guide/en_" + clip + ".ogg") != clips.end();
    }
    // Puts a still player of team 2 eight units ahead of the hero, on the level. He must also be
    // entered in Players, where the match looks for its fighters.
    void MeetEnemy() const {
        const auto enemy = Object::Create("Foe")->Add<StillPlayer>();
        enemy->SetUp("Foe", IPlayerInGameplay::KindRemotePlayer, 2);
        enemy->object->SetPosition(hero->object->Position() + Level(hero->CenterPoint->Forward()) * 8);
        Gameplay::Current->Players["Foe"] = enemy;
    }
    // The tutorial takes a skill as used when its button counts down. Two frames pass with the
    // flag set, so that it is noticed before it is cleared again.
    void Use(int skill) const {
        const auto button = Part<SkillButton>("Match/Hero/Skill " + std::to_string(skill));
        button->IsCountingDown = true;
        RunFrames(2);
        button->IsCountingDown = false;
    }
    /// So many skills, when their tips come.
    void UseAsTold(int skills) const {
        for (int number = 0; number < skills; ++number) {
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
    }
    /// All hands and texts, whose pictures have a clear edge.
    static void ExpectOnScreen(const Object& top) {
        // A picture may stick out by less than this on each side, because its outer edge is clear.
        constexpr float edge = 25;
        top.ForEachChild([](Object& each) {
            ExpectOnScreen(each);
            if (each.name != "Hand" && !each.Find("Face")) return;
            const auto place = each.Get<RectTransform>()->ScreenRect();
            EXPECT_TRUE(place.xMin > -edge && place.XMax() < Screen::width + edge) << each.Path();
            EXPECT_TRUE(place.yMin > -edge && place.YMax() < Screen::height + edge) << each.Path();
        });
    }
    Player finger;
};

// Friends may meet a new player in any mode.
TEST_F(MatchTutorialTest, GreetsBelowTheGoalOfTheMatch) {
    IndicatorController::Instance->ShowNotice("Hold the zone", 5);
    RunFrames(2);
    const auto placeOf = [](const char* part) {
        return Player::Find(part)->Get<RectTransform>()->ScreenRect();
    };
    // Screen heights grow upwards, so the top of the title must not be above the bottom of the
    // notice.
    EXPECT_LE(placeOf("Guide/Title").YMax(), placeOf("News/Notice").yMin);
}

TEST_F(MatchTutorialTest, LeadsFromTheFirstStepToTheLast) {
    EXPECT_TRUE(IsUp("Title"));
    RunFrames(1, 0.05f);
    EXPECT_TRUE(Hears("titleStartGame"));
    ASSERT_TRUE(Comes("Move"));
    EXPECT_FALSE(IsUp("Title"));
    // Stands for the player moving his stick. The tutorial watches this flag, and the next step
    // comes once it is set.
    Gameplay::Current->IsMoving = true;
    ASSERT_TRUE(Comes("Look"));
    Gameplay::Current->IsRotating = true;
    ASSERT_TRUE(Comes("Tips/SpinTip"));  // nobody does these two
    ASSERT_TRUE(Comes("Tips/JumpTip"));
    ASSERT_TRUE(Goes("Tips/JumpTip"));

    // One second without an enemy: the fire tip is held back and a skill tip comes first.
    RunFrames(20, 0.05f);
    EXPECT_FALSE(IsUp("FireText")) << "there is nobody to shoot at";
    EXPECT_TRUE(IsUp("SkillText2"));
    Use(2);
    MeetEnemy();
    ASSERT_TRUE(Comes("FireText"));
    EXPECT_TRUE(Hears("fire"));
    // Death takes the sign down without counting the step as done, so it comes again.
    GameEventHub::Trigger(GameEvent::Local_Player_Die);
    EXPECT_FALSE(IsUp("FireText"));
    ASSERT_TRUE(Comes("FireText")) << "he has not fired yet";
    const auto text = Player::Find("Guide/FireText/Label")->Get<Text>();
    // The text is emptied by hand; if it is filled after the event, it was written anew and not
    // just left standing.
    text->text.clear();
    GameEventHub::Trigger(GameEvent::Language_Changed);
    EXPECT_NE(text->text, "") << "it is told in the new language";
    Gameplay::Current->FireButtonsHeld = 1;
    ASSERT_TRUE(Goes("FireText"));
    Gameplay::Current->FireButtonsHeld = 0;

    hero->Hp = 500;
    UseAsTold(2);  // the others, when they are of use

    ASSERT_TRUE(Comes("WheelText"));
    // Without any action the wheel tip goes by itself within 11 seconds in this first match.
    ASSERT_TRUE(Goes("WheelText", 11));  // ignored
    hero->CurrentWeapon->Ammo = 3;
    ASSERT_TRUE(Comes("Tips/ReloadTip"));
    // The way of changing weapons can be switched in the middle of a tip. The bar brings "Change";
    // going back to the circle takes that down and brings the wheel tip again.
    auto& switching = UserSettingManager::Current->SwitchItemType;
    switching = UserSettingData::SwitchItemType_Bar;
    ASSERT_TRUE(Comes("Tips/Change"));
    switching = UserSettingData::SwitchItemType_Circle;
    ASSERT_TRUE(Comes("WheelText")) << "once more for him who has not used it";
    EXPECT_FALSE(IsUp("Tips/Change"));
    // Pressing the wheel is enough to end the tip; the finger is lifted afterwards.
    finger.Press("Weapon Wheel");
    EXPECT_TRUE(Goes("WheelText"));
    finger.Lift();
}

// Keys and flicks do it too.
TEST_F(MatchTutorialTest, TellsOfTheWheelUntilAnotherWeaponIsChosen) {
    // With one match finished, the wheel tip no longer goes away by itself. OnStartNewGame is
    // called again so that the tutorial begins with this count.
    UserSettingManager::Current->CountFinishMatch = 1;
    Player::Find("Guide")->Get<TutorialController>()->OnStartNewGame();
    MeetEnemy();
    hero->Hp = 500;
    ASSERT_TRUE(Comes("FireText"));
    Gameplay::Current->FireButtonsHeld = 1;
    UseAsTold(3);
    ASSERT_TRUE(Comes("WheelText", 30));
    // Twenty frames of a whole second, well beyond the 11 seconds within which the tip goes in a
    // first match.
    RunFrames(20, 1);
    ASSERT_TRUE(IsUp("WheelText"));
    // The second argument marks a choice made by the game itself. It must not end the tip, whereas
    // the same call with false below does.
    hud->SelectSlot(1, true);
    RunFrames(2);
    EXPECT_TRUE(IsUp("WheelText")) << "it was taken by itself, for an empty one";
    // Stands in for the reply to the first change, so that the next choice is not held up by it.
    Gameplay::Current->IsWaitChangeWeaponRespond = false;
    hud->SelectSlot(2, false);
    EXPECT_TRUE(Goes("WheelText"));
}

TEST_F(MatchTutorialTest, NobodyIsShownWhatHeDoesAlready) {
    Gameplay::Current->IsMoving = Gameplay::Current->IsRotating = true;
    Gameplay::Current->FireButtonsHeld = 1;
    MeetEnemy();
    // Gathers the names of the unwanted signs over up to 15 seconds, so that a failure prints
    // which of them came.
    std::string shown;
    for (int i = 0; i < 300 && !IsUp("SkillText2"); ++i) {
        RunFrames(1, 0.05f);
        for (const auto* tip : {"Move", "Look", "FireText"})
            if (IsUp(tip)) shown += tip;
    }
    EXPECT_TRUE(IsUp("SkillText2"));
    EXPECT_EQ(shown, "");
    Use(2);
    // The button was held before the tip could be shown, which does not count as having learned
    // it. Once it is let go, the tip comes after all.
    Gameplay::Current->FireButtonsHeld = 0;
    EXPECT_TRUE(Comes("FireText")) << "he may have fired by chance";
}

TEST_F(MatchTutorialTest, WaitsWhileSomethingElseCoversTheMatch) {
    Gameplay::Current->IsMoving = Gameplay::Current->IsRotating = true;
    ASSERT_TRUE(Comes("Tips/SpinTip", 8));
    BuildFromFile("ui/Interface.prefab", World::Scene());
    const auto settings = Object::Create("settings")->Add<GamePopup>();
    settings->Show(false, nullptr, {}, false);
    // Five seconds under the popup. Uncovered, the spin tip gives way to the jump tip within 4
    // seconds, so it is still up only if its time stood still.
    RunFrames(100, 0.05f);
    settings->Hide(nullptr);
    EXPECT_TRUE(IsUp("Tips/SpinTip")) << "he has hardly seen it";
    EXPECT_TRUE(Comes("Tips/JumpTip"));
}

TEST_F(MatchTutorialTest, StaysAwayFromWhoSkipsIt) {
    ASSERT_TRUE(Comes("Move"));
    finger.Tap("Guide/Skip");
    RunFrames(10);
    EXPECT_FALSE(IsUp("Tips"));
    EXPECT_TRUE(UserSettingManager::Current->IsTutorialIngameDone);
    // Skipping in the match also settles the lobby's part about automatic matches.
    EXPECT_TRUE(UserSettingManager::Current->IsTutorialLobbyAutoMatchDone);
}

// The screen may be of another shape than when the player moved his controls, also in the middle of a match.
TEST_F(MatchTutorialTest, StaysOnTheScreenWhereverTheControlsAre) {
    auto& settings = *UserSettingManager::Current;
    settings.LayoutType = UserSettingData::LayoutType_CustomLayout;
    // The corners lie far outside every screen size used below, so the controls are pushed as far
    // as the layout lets them go.
    for (const Vec2 corner : {Vec2{-9999, -9999}, {9999, -9999}, {-9999, 9999}, {9999, 9999}}) {
        // Without this, the places for the last corner would stay in the list beside the new ones.
        settings.GameplayUiElementData.clear();
        for (const char* name : {"Joystick", "Fire Left", "Fire Right", "Jump", "Spin", "Reload", "Skill 1",
                                 "Skill 2", "Skill 3", "Weapon Wheel"})
            settings.GameplayUiElementData.push_back({.name = name, .anchoredPosition = corner});
        hud->object->Get<HudLayout>()->Apply();
        // The layout is applied once and the screen changes after it, through 16:9, 4:3 and 20:9.
        // The tips have to follow without another Apply.
        for (const auto& [width, height] : {std::pair(1920, 1080), {1440, 1080}, {2400, 1080}}) {
            Screen::width = static_cast<float>(width);
            Screen::height = static_cast<float>(height);
            // The scale depends on the screen size and is set by hand here, after the size and
            // before the frame that places the tips.
            UiManager::uiScale = hud->object->Get<CanvasScaler>()->UnitsInPixel();
            RunFrames(1);
            ExpectOnScreen(*Part("Match/Hero/Guide/Tips"));
        }
    }
    // These are static values that outlive the test, so they go back to what they were set to be
    // for the others.
    Screen::width = 1920;
    Screen::height = 1080;
    UiManager::uiScale = 1;
}
