/*
 * Drives the mode chooser over the lobby by finger and checks where a choice leads. Each test
 * opens it through the lobby's mode button, taps inside it, confirms with Done, and after some
 * frames looks at the mode that was saved.
 */
#include "game/rooms/select_game_mode_panel.h"
#include "tests/game/lobby/lobby_test.h"

namespace {

class SelectGameMode : public LobbyTest {
protected:
    void OpenModes() {
        EnterLobby();
        finger.Tap("LobbyPanel/Play/Mode");
        RunFrames(20, 0.02f);
    }
    static bool IsChosen(const char* window) { return bool(Player::Find(Join(window, "/Worn"))); }
};

TEST_F(SelectGameMode, SearchesTheModeThatWasChosen) {
    auto& saved = SaveLoadData::Data;
    saved.LastGameModePlay = GameMode::TEAM_DEATH;
    // Level 3 lies below the 5 that Flags asks for, so Flags stays locked while Zone can be
    // chosen.
    player->CurrentCharacterLevel = 3;
    auto& news = saved.Indicator(player->Id).IsShowIndicatorGamemodeType;
    news = {GameMode::TEAM_DEATH, GameMode::CONTENTION, GameMode::OCCUPY};
    OpenModes();
    EXPECT_TRUE(IsChosen("TeamFight"));
    EXPECT_FALSE(Player::Find("TeamFight/New")) << "he plays it already";
    EXPECT_TRUE(Player::Find("Zone/New"));
    EXPECT_FALSE(Player::Find("Flags/New")) << "it is locked";
    EXPECT_EQ(TextOf("Flags/Locked/Level"), "Lv. 5");

    finger.Tap("SelectGameModePanel/Flags/Touch2");
    EXPECT_EQ(TextOf("Toast/Message"), "This mode opens at level 5.");
    finger.Tap("SelectGameModePanel/Zone/Touch2");
    EXPECT_TRUE(IsChosen("Zone"));
    EXPECT_FALSE(IsChosen("TeamFight"));
    // By now the mode he plays already and the one of Zone have left the list; the locked one
    // keeps its mark until it can be seen.
    EXPECT_EQ(news, std::vector{GameMode::OCCUPY});
    finger.Tap("SelectGameModePanel/Done");
    RunFrames(20, 0.02f);
    EXPECT_EQ(saved.LastGameModePlay, GameMode::CONTENTION);
    EXPECT_EQ(TextOf("LobbyPanel/Mode/Name"), "Zone");
}

TEST_F(SelectGameMode, LeadsToTheRoomsOfPlayers) {
    OpenModes();
    finger.Tap("SelectGameModePanel/Rooms");
    finger.Tap("SelectGameModePanel/Done");
    RunFrames(20, 0.02f);
    EXPECT_TRUE(Player::Find("RoomListPanel"));
    EXPECT_NE(SaveLoadData::Data.LastGameModePlay, GameMode::PRACTICE);
}

}  // namespace
