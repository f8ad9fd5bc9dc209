#include "engine/canvas/input_field.h"
#include "game/match/gameplay_controller.h"
#include "game/player/local_player_controller.h"
#include "tests/journeys/journey.h"

class MatchJourney : public Journey {
protected:
    void EnterLobby() {
        SignIn();
        Tap("CreateCharacterPanel/Who/Name");
        player.Type("AdaFox");
        Tap("CreateCharacterPanel/Create");
        WaitFor("LobbyPanel/Battle");
    }
};

TEST_F(MatchJourney, LeadsFromTheLobbyToTheResultAndBack) {
    EnterLobby();
    Tap("LobbyPanel/Battle");
    WaitFor("CountdownStartPopup/Number");
    ASSERT_TRUE(WaitUntil([] { return GameplayController::State == GameplayState::Playing; }));
    EXPECT_TRUE(NetworkManager::Instance->UseFakeServer);
    EXPECT_EQ(GameplayController::LocalPlayer->LifeState, PlayerLifeState::Alive);

    NetworkManager::Instance->MatchDurationSeconds = 0;  // the time is up
    WaitFor("GameplayOverPopup/Draw");
    LeaveResult();
    EXPECT_FALSE(GameplayController::Instance);
}
