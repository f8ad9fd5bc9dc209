/*
 * Checks the lobby tutorial from the player's side: which control a tap reaches while the screen
 * is darkened, and when the hint appears, follows its control or stays away. Most tests enter the
 * lobby anew, which starts the tutorial, and then tap or call OnRevealed to see whether it starts
 * once more. The last two drive TutorialController directly. The state of the search and the
 * settings decide whether a hint is shown.
 */
#include "game/offline/tutorial_controller.h"

#include "game/data/character_records.h"
#include "game/lobby/lobby_panel.h"
#include "game/texts/tutorial.h"
#include "game/ui/confirm_popup.h"
#include "tests/game/lobby/lobby_test.h"

class TutorialTest : public LobbyTest {
protected:
    /// What a finger on the control reaches.
    static bool IsReachable(const char* control) {
        const auto object = Player::Find(control);
        const auto touched = Canvas::ObjectAt(object->Get<RectTransform>()->ScreenRect().Center());
        return touched && touched->IsIn(*object);
    }
};

TEST_F(TutorialTest, OnlyTheControlInTheLightCanBeTapped) {
    player->WE = {Share<ItemRecord>()};
    player->WE[0]->IsWeapon = true;
    EnterLobbyAnew();
    EXPECT_FALSE(IsReachable("LobbyPanel/Settings"));
    EXPECT_FALSE(IsReachable("LobbyPanel/Battle")) << "the highlight takes the tap";
    const auto light = Player::Find("Tutorial/Highlight")->Get<RectTransform>()->ScreenRect().Center();
    const auto control = Player::Find("LobbyPanel/Battle")->Get<RectTransform>()->ScreenRect().Center();
    // The light has to lie over the button within 5 units each way, since it takes the tap in its
    // place.
    EXPECT_NEAR(light.x, control.x, 5);
    EXPECT_NEAR(light.y, control.y, 5);

    // The tap lands on the highlight, and the search it starts shows that it was handed on to the
    // Battle button.
    finger.Tap("Tutorial/Highlight");
    EXPECT_TRUE(LobbyPanel::IsAutoMatching);
    EXPECT_FALSE(Player::Find("Tutorial/Overlay"));
    // Being revealed again is a moment at which the tutorial could start; the running search must
    // prevent it.
    UiManager::Instance->GetPopup<LobbyPanel>()->OnRevealed(nullptr);
    EXPECT_FALSE(Player::Find("Tutorial/Overlay")) << "another tap would end the search";
    // A static flag, which would otherwise still be set in the next test.
    LobbyPanel::IsAutoMatching = false;
}

TEST_F(TutorialTest, PointsAtNothingThatIsStillComingIn) {
    EnterLobbyAnew();
    const auto button = Player::Find("LobbyPanel/Play");
    const auto hint = Player::Find("Tutorial/Overlay")->Get<CanvasGroup>();
    const auto hand = Player::Find("Tutorial/Hand")->Get<CanvasGroup>();
    // While the button is below 0.99 of its size, the hint and the hand must both be invisible.
    // Their alphas are added, so 0 means neither shows and, after another 0.6 seconds, 2 means
    // both do fully.
    while (button->LocalScale().x < 0.99f) {  // it grows
        EXPECT_EQ(hint->alpha + hand->alpha, 0);
        RunFrames(1, 0.02f);
    }
    RunFrames(30, 0.02f);
    EXPECT_EQ(hint->alpha + hand->alpha, 2);
}

TEST_F(TutorialTest, NobodyIsSentToALockedButton) {
    EnterLobbyAnew();
    ASSERT_TRUE(Player::Find("Tutorial/SkipMatch"));
    PenanceReply penance;
    // The penalty ends 60 seconds from the server's present time, so the button is locked for the
    // length of the test.
    penance.TPA = (NetworkManager::GetServerTime() + TimeSpan::FromSeconds(60)).ToString();
    UiManager::Instance->ShowPopup<LobbyPanel>();  // which asks for it
    Receive(NetworkKey::Penance, ToJson(penance));
    EXPECT_FALSE(Player::Find("Tutorial/Overlay"));
    // The tutorial must not come back on a reveal either while the lock lasts.
    UiManager::Instance->GetPopup<LobbyPanel>()->OnRevealed(nullptr);
    EXPECT_FALSE(Player::Find("Tutorial/Overlay"));
}

TEST_F(TutorialTest, WhoSkipsIsNotToldAgain) {
    EnterLobbyAnew();
    finger.Tap("Tutorial/Skip");
    EXPECT_TRUE(UserSettingManager::Current->IsTutorialLobbyAutoMatchDone);
    EXPECT_TRUE(IsReachable("LobbyPanel/Settings"));
    UiManager::Instance->GetPopup<LobbyPanel>()->OnRevealed(nullptr);
    EXPECT_FALSE(Player::Find("Tutorial/Overlay"));
}

TEST_F(TutorialTest, ADialogThatComesMeanwhileCanBeAnswered) {
    EnterLobbyAnew();
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = ConfirmPopupData{.content = "Will you come?"}});
    RunFrames(5);
    EXPECT_TRUE(IsReachable("ConfirmPopup/Confirm"));
}

TEST_F(TutorialTest, TheHighlightFollowsItsControl) {
    EnterLobby();
    const auto button = Player::Find("LobbyPanel/Battle")->Get<RectTransform>();
    TutorialController::Instance->PointAt(button->object, {150, 150}, StringKey::Click_autoMatch, 2, {}, 1);
    // The button moves after the highlight was placed, so a position taken once in PointAt would
    // now be wrong.
    button->anchoredPosition = button->anchoredPosition + Vec2{300, 100};  // as in a window of another shape
    RunFrames(10);
    const auto highlight = Player::Find("Tutorial/Highlight")->Get<RectTransform>();
    EXPECT_LT(Length(highlight->ScreenRect().Center() - button->ScreenRect().Center()), 1);
}

TEST_F(TutorialTest, ATutorialBeginsWithoutTheControlOfTheLastOne) {
    EnterLobby();
    const auto tutorial = TutorialController::Instance;
    int taps = 0;
    tutorial->ShowSkipInventory();
    // Leaves a highlight and a tap handler behind, which the next tutorial must not inherit.
    tutorial->ShowHighlight({100, 100, 0}, {150, 150}, "here", 2, {tutorial, [&] { ++taps; }}, 1);
    EXPECT_EQ(TextOf("Tutorial/Message"), "here");
    tutorial->HideSkipInventory();
    tutorial->ShowSkipEnhance();
    RunFrames(2);
    EXPECT_FALSE(Player::Find("Tutorial/Highlight"));
    EXPECT_TRUE(IsReachable("LobbyPanel/Bag")) << "nothing is dark without a control to show";
    // The highlight is no longer there to be tapped, so its method is called directly. The count
    // of 0 shows that the old handler was dropped too.
    tutorial->Click_Highlight();
    EXPECT_EQ(taps, 0);

    // With 7 where the call above has 2, a message must appear in the error log.
    tutorial->ShowHighlight({100, 100, 0}, {150, 150}, "nowhere", 7, {}, 0);
    EXPECT_NE(TakeLoggedErrors(), "");
}
