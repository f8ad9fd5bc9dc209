#include "engine/input/key.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/input_popup.h"
#include "tests/game/lobby/lobby_test.h"

class BackKeyTest : public LobbyTest {
protected:
    BackKeyTest() { EnterLobby(); }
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
    Press(Key::Back);
    EXPECT_TRUE(IsOpen<ConfirmPopup>());
    Press(Key::Back);
    EXPECT_FALSE(IsOpen<ConfirmPopup>());
    EXPECT_FALSE(Application::isQuitting);
    Press(Key::Escape);
    finger.Tap("ConfirmPopup/Confirm");
    EXPECT_TRUE(std::exchange(Application::isQuitting, false));
}

TEST_F(BackKeyTest, DoesNothingWhileSomethingIsAwaited) {
    GameManager::ShowLoading(true);
    Press(Key::Back);
    EXPECT_FALSE(IsOpen<ConfirmPopup>());
}

TEST_F(BackKeyTest, EscapeLeavesTheFieldBeforeTheDialog) {
    UiManager::Instance->ShowPopup<InputPopup>({.data = InputPopupData{}});
    RunFrames(20, 0.05f);
    finger.Tap("InputPopup/Field");
    Press(Key::Escape);
    EXPECT_TRUE(IsOpen<InputPopup>());
    Press(Key::Escape);
    EXPECT_FALSE(IsOpen<InputPopup>());
}
