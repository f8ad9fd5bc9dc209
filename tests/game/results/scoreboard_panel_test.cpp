#include "game/results/scoreboard_panel.h"

#include "game/data/match_result_records.h"
#include "game/match/gameplay.h"
#include "tests/game/lobby/lobby_test.h"

class ScoreboardPanelTest : public LobbyTest {};

TEST_F(ScoreboardPanelTest, WhoIsPaidWithoutCardsGoesOnAndAllOthersAreTold) {
    EnterLobby();
    for (const bool isPaid : {true, false}) {
        const auto own = Share(ScoreRecord{.N = NetworkManager::PlayerData->N, .TI = 1, .EXP = isPaid});
        session->MatchResultRespondData = Share(MatchResultNews{.LP = {own}, .LocalPlayerScore = own});
        UiManager::Instance->ShowPopup<ScoreboardPanel>({.data = Gameplay::Current});
        RunFrames(4);
        const auto panel = UiManager::Instance->GetPopup<ScoreboardPanel>();
        panel->Click_Next();
        panel->Click_Next();
        RunFrames(4);
        EXPECT_EQ(bool(Player::Find("ScoreboardPanel/NextBattle")), isPaid);
        EXPECT_EQ(bool(Player::Find("ConfirmPopup")), !isPaid);
        panel->Hide(nullptr);
        panel->object->Destroy();
        RunFrames(1);
    }
}
