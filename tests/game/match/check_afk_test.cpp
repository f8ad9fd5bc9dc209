/*
 * Lets time pass in frames of a second and checks when CheckAfk opens its warning, what it reports
 * to the server and what holds it back. The fixture builds the interface, adds the checker and
 * starts a game; the tests then move the hero, tap, open other popups or change the state of the
 * match. Warning() and WaitForWarning() are how they see the result.
 */
#include "game/match/check_afk.h"

#include "game/data/match_records.h"
#include "game/data/match_state_records.h"
#include "game/data/room_records.h"
#include "game/match/countdown_respawn_popup.h"
#include "game/match/match_timer.h"
#include "game/match/warning_afk_popup.h"
#include "game/settings/setting_panel.h"
#include "game/ui/ui_manager.h"
#include "tests/game/hud/hud_test.h"
#include "tests/player.h"

class IdlePlayerTest : public HudTest {
protected:
    IdlePlayerTest() {
        BuildFromFile("ui/Interface.prefab", World::Scene());
        Object::Create("Idle")->Add<CheckAfk>();
        RunFrames(3);
        GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
    }
    ~IdlePlayerTest() override { GamePopup::CloseAll(false); }

    static Ref<WarningAfkPopup> Warning() {
        // The popup may still exist while hidden, so one that is not active counts as none.
        const auto popup = UiManager::Instance->GetPopup<WarningAfkPopup>();
        return popup && popup->object->IsActive() ? popup : nullptr;
    }
    static bool WaitForWarning() {
        // Stops at the first sight of the warning, after 35 seconds at most; the frames after it
        // show whether it stays.
        for (int i = 0; i < 35 && !Warning(); ++i) RunFrames(1, 1);
        RunFrames(5);
        return bool(Warning());
    }
    Player finger;
};

TEST_F(IdlePlayerTest, IsReportedAndAskedAgainAfterEachAnswer) {
    // 29 idle seconds, one of moving and 29 more: 59 in sum without a report, so moving must start
    // the count anew.
    RunFrames(29, 1);
    Gameplay::Current->IsMoving = true;
    RunFrames(1, 1);
    Gameplay::Current->IsMoving = false;
    RunFrames(29, 1);
    EXPECT_EQ(received->Count(NetworkKey::PlayerIdle), 0);
    // The reports are counted from the beginning, so the second round expects 2.
    for (const int times : {1, 2}) {
        ASSERT_TRUE(WaitForWarning());
        Expect(NetworkKey::PlayerIdle, times);
        finger.Tap("WarningAfkPopup/Confirm");
        RunFrames(5);
        EXPECT_FALSE(Warning());
    }
}

TEST_F(IdlePlayerTest, IsNotAskedWhileHeChangesHisSettings) {
    UiManager::Instance->ShowPopup<SettingPanel>();
    RunFrames(5);
    // 40 seconds are more than WaitForWarning() allows, so it is the taps that keep the warning
    // away.
    for (int i = 0; i < 40; ++i) {
        finger.Tap(i % 2 == 0 ? "SettingPanel/Tabs/Sound" : "SettingPanel/Tabs/Controls");
        RunFrames(1, 1);
        ASSERT_FALSE(Warning());
    }
    EXPECT_TRUE(WaitForWarning()) << "he has laid the phone aside";
}

TEST_F(IdlePlayerTest, HasAllTheTimeAgainAfterADeathThatHidTheWarning) {
    ASSERT_TRUE(WaitForWarning());
    // Eight seconds before the death and five after it make thirteen, and the warning must still
    // be open to be confirmed.
    RunFrames(8, 1);
    Gameplay::Current->RespawnTime = Time::Now() + 7;
    UiManager::Instance->ShowPopup<CountdownRespawnPopup>();
    RunFrames(5);
    EXPECT_FALSE(Warning());
    Gameplay::Current->RespawnTime = 0;
    RunFrames(5);
    ASSERT_TRUE(Warning());
    RunFrames(5, 1);
    finger.Tap("WarningAfkPopup/Confirm");
    RunFrames(5);
    EXPECT_FALSE(Warning());
}

TEST_F(IdlePlayerTest, IsNotWarnedOfAMatchThatIsOver) {
    ASSERT_TRUE(WaitForWarning());
    Gameplay::Current->State = GameplayState::GameOver;
    RunFrames(5);
    EXPECT_FALSE(Warning());
    EXPECT_EQ(received->Count(NetworkKey::LeaveRoom), 0);
}

TEST_F(IdlePlayerTest, MayWaitForEnemiesWhoAreGone) {
    BuildFromFile("Gameplay/Match.prefab", World::Scene());
    World::Scene().GetBelow<MatchTimer>()->SetEnabled(false);  // there is no server
    Gameplay::Current->State = GameplayState::Playing;
    Gameplay::Current->LocalPlayer = hero;
    // With Victory above zero the player may stand idle; the news with 0 below takes that away
    // again.
    Receive(NetworkKey::EnemiesGone, R"({"Victory": 100})");
    EXPECT_FALSE(WaitForWarning());
    Receive(NetworkKey::EnemiesGone, R"({"Victory": 0})");
    EXPECT_TRUE(WaitForWarning());
}
