/*
 * Checks what a press of the back or escape key closes. One press takes away one layer: a tutorial
 * hint, an explanation, the focus of a field or a popup. With none of these open in the lobby, it
 * asks whether to quit.
 */
#include "engine/input/key.h"
#include "game/rewards/daily_quest_popup.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/input_popup.h"
#include "tests/game/lobby/lobby_test.h"

class BackKeyTest : public LobbyTest {
protected:
    // Twenty frames of 0.05 give one second of game time, in which a popup can open or close
    // before the next check.
    void Press(int key) {
        finger.PressKey(key);
        RunFrames(20, 0.05f);
    }
    template <class Popup>
    static bool IsOpen() {
        return UiManager::Instance->IsShowing<Popup>();
    }
};

TEST_F(BackKeyTest, AsksBeforeTheGameEnds) {
    EnterLobby();
    Press(Key::Back);
    EXPECT_TRUE(IsOpen<ConfirmPopup>());
    Press(Key::Back);
    EXPECT_FALSE(IsOpen<ConfirmPopup>());
    EXPECT_FALSE(Application::isQuitting);
    Press(Key::Escape);
    finger.Tap("ConfirmPopup/Confirm");
    // The flag is static, so it is reset while being read and later tests do not start in a
    // quitting program.
    EXPECT_TRUE(std::exchange(Application::isQuitting, false));
}

TEST_F(BackKeyTest, DoesNothingWhileSomethingIsAwaited) {
    EnterLobby();
    // The request for the overlay is still open when the key is pressed.
    GameManager::ShowLoading(true);
    Press(Key::Back);
    EXPECT_FALSE(IsOpen<ConfirmPopup>());
}

TEST_F(BackKeyTest, EscapeLeavesTheFieldBeforeTheDialog) {
    EnterLobby();
    UiManager::Instance->ShowPopup<InputPopup>({.data = InputPopupData{}});
    RunFrames(20, 0.05f);
    finger.Tap("InputPopup/Field");
    Press(Key::Escape);
    EXPECT_TRUE(IsOpen<InputPopup>());
    Press(Key::Escape);
    EXPECT_FALSE(IsOpen<InputPopup>());
}

TEST_F(BackKeyTest, ClosesAnExplanationBeforeItsScreen) {
    EnterLobby();
    UiManager::Instance->ShowPopup<DailyQuestPopup>();
    RunFrames(20, 0.05f);
    finger.Tap("DailyQuestPopup/Info");
    RunFrames(20, 0.05f);
    ASSERT_TRUE(Player::Find("DailyQuestPopup/Help"));
    Press(Key::Back);
    EXPECT_FALSE(Player::Find("DailyQuestPopup/Help"));
    EXPECT_TRUE(IsOpen<DailyQuestPopup>());
    Press(Key::Back);
    EXPECT_FALSE(IsOpen<DailyQuestPopup>());
}

TEST_F(BackKeyTest, EndsTheHintOfANewPlayer) {
    // Fresh settings make the lobby treat the player as new, which brings up the hint.
    UserSettingManager::Current = Share<UserSettingData>();
    EnterLobbyAnew();
    RunFrames(10, 0.05f);
    ASSERT_TRUE(Player::Find("Tutorial/Highlight"));
    Press(Key::Back);
    EXPECT_FALSE(Player::Find("Tutorial/Highlight"));
    // The hint uses up the press, so the question about quitting must not appear as well.
    EXPECT_FALSE(IsOpen<ConfirmPopup>());
}
