/*
 * Plays the server against the lobby: a finger taps the battle button, replies and refusals are
 * handed in by hand, and the tests look at the requests that went out, at
 * LobbyPanel::IsAutoMatching and at the texts shown. Since the log of requests is emptied by
 * reading it, the order of taps, replies and looks is part of each test. Time moves only with the
 * frames a test runs, so their number decides whether a retry or an end of waiting is reached.
 */
#include "game/data/character_records.h"
#include "game/data/match_records.h"
#include "game/data/room_records.h"
#include "game/lobby/lobby_panel.h"
#include "game/texts/confirm_popup.h"
#include "tests/game/lobby/lobby_test.h"

class MatchmakingTest : public LobbyTest {
protected:
    MatchmakingTest() {
        player->WE = {Share<ItemRecord>()};
        player->WE[0]->IsWeapon = true;
        EnterLobby();
        // Takes away whatever entering the lobby has asked, so that a test sees what its own taps
        // cause.
        Asked();
    }

    /// Which of these keys the server was asked, in this order.
    std::vector<int> AskedOf(const std::set<int>& keys) {
        // Reading takes the requests out of the log, so a call finds what was asked since the last
        // one. Requests with other keys are lost by it too.
        std::vector<int> found;
        for (const auto& request : Asked()) {
            if (keys.contains(request.key)) found.push_back(request.key);
        }
        return found;
    }
    void TapBattle() {
        finger.Tap("LobbyPanel/Battle");
        // Two short frames let the tap take effect while the clock of the search hardly moves.
        RunFrames(2, 0.02f);
    }
    static std::string Button() { return TextOf("LobbyPanel/Battle/Label"); }

    static constexpr int search = NetworkKey::AutoMatch, stop = NetworkKey::StopMatching,
                         leave = NetworkKey::LeaveRoom;
};

TEST_F(MatchmakingTest, ARefusedSearchLeavesTheRoomAndIsTriedAgainUntilItIsCancelled) {
    const auto name = Button();
    TapBattle();
    EXPECT_EQ(AskedOf({search, stop, leave}), std::vector{search});
    ReceiveRefusal(search, R"({"EC": 9})");
    // After a refusal the room is left first and the search stopped second; the vector compares
    // the order too.
    EXPECT_EQ(AskedOf({search, stop, leave}), (std::vector{leave, stop}));
    Receive(stop, "{}");
    RunFrames(20);
    EXPECT_EQ(Button(), "00:02");
    // With the 20 frames before, 84 have passed since the refusal, and the lobby has searched
    // again without a tap.
    RunFrames(64);
    EXPECT_EQ(AskedOf({search}), std::vector{search});

    ReceiveRefusal(search, R"({"EC": 9})");
    // This tap falls into the pause between a refusal and the next try, so it must cancel the try
    // that is still to come.
    TapBattle();
    EXPECT_FALSE(LobbyPanel::IsAutoMatching);
    EXPECT_EQ(Button(), name);
    Receive(stop, "{}");
    // Longer than the 84 frames after which the first refusal led to a new search, so a retry left
    // running would show here.
    RunFrames(100);
    EXPECT_EQ(AskedOf({search}), std::vector<int>());
}

TEST_F(MatchmakingTest, WhoEndsTheSearchIsInNoRoomThatComesTooLate) {
    TapBattle();
    Receive(search, "{}");
    RunFrames(3);
    TapBattle();
    EXPECT_TRUE(LobbyPanel::IsAutoMatching) << "who taps again at once only begins it";
    RunFrames(5);
    TapBattle();
    // Room and countdown arrive after the cancelling tap but before the answer to the leaving,
    // when the old room must not start a match.
    Receive(NetworkKey::Room, R"({"EC":0,"TId":9,"S":2,"P":[{"N":"Lan","TI":1},{"N":"Bob","TI":2}]})");
    Receive(NetworkKey::MatchCountdown, R"({"EC":0,"MI":1})");
    EXPECT_EQ(GameManager::MapIndex, -1) << "nobody else would begin it";
    Receive(leave, "{}");
    EXPECT_EQ(session->MatchId, 0);
    EXPECT_FALSE(session->RoomInfoRespondData) << "he could not be invited any more";
    TapBattle();
    Receive(search, "{}");
    ReceiveRefusal(NetworkKey::Room, R"({"EC":9})");
    EXPECT_FALSE(LobbyPanel::IsAutoMatching);
    EXPECT_FALSE(session->RoomInfoRespondData);
}

TEST_F(MatchmakingTest, AMatchThatGoesOnWithoutThePlayerIsAskedFor) {
    TapBattle();
    Receive(search, "{}");
    Asked();
    // A spawn for a match the lobby knows nothing of logs an error and makes it ask for the match.
    Receive(NetworkKey::PlayerSpawned, R"({"N": "1/0/2&90", "HP": 900})");
    EXPECT_NE(TakeLoggedErrors().find("CheckMatchInfo"), std::string::npos);
    // Four checks, each refused; the fourth refusal ends the search.
    for (int check = 1; check < 5; ++check) {
        EXPECT_TRUE(IsWaiting());
        RunFrames(42);
        EXPECT_EQ(AskedOf({NetworkKey::SpawnInfo}), std::vector<int>{NetworkKey::SpawnInfo}) << check;
        ReceiveRefusal(NetworkKey::SpawnInfo, R"({"EC": 9})");
    }
    TakeLoggedErrors();
    EXPECT_FALSE(LobbyPanel::IsAutoMatching) << "it is given up";
    RunFrames(2);
    EXPECT_FALSE(IsWaiting());
    EXPECT_EQ(TextOf("ConfirmPopup/Message"), LocalizeSystem::GetText(StringKey::Cannot_find_match));
}

TEST_F(MatchmakingTest, APenanceEndsThoughTheLobbyWasCoveredMeanwhile) {
    const auto name = Button();
    const auto end = NetworkManager::GetServerTime() + TimeSpan::FromSeconds(3);
    PenanceReply penance;
    penance.TPA = end.ToString();
    UiManager::Instance->ShowPopup<LobbyPanel>();  // which asks again
    Receive(NetworkKey::Penance, ToJson(penance));
    RunFrames(2, 0.02f);
    EXPECT_TRUE(TextOf("Battle/Lock/Left").starts_with("00:0")) << TextOf("Battle/Lock/Left");
    // New texts are set on the labels, which must not bring the button's own label back under the
    // remaining time.
    GameEventHub::Trigger(GameEvent::Language_Changed);
    EXPECT_FALSE(Player::Find("Battle/Label")->Get<Text>()->IsEnabled()) << "it lies below the time";
    EXPECT_EQ(TextOf("ConfirmPopup/Message"), LocalizeSystem::GetText(StringKey::Player_penance_find_match));
    GamePopup::GetTop()->CloseImmediately();
    // The same penance is told a second time, and its popup must not come again.
    UiManager::Instance->GetPopup<LobbyPanel>()->Show(true, nullptr, {}, true);
    Receive(NetworkKey::Penance, ToJson(penance));
    RunFrames(2, 0.02f);
    EXPECT_FALSE(Player::Find("ConfirmPopup")) << "it was said";
    TapBattle();
    EXPECT_EQ(AskedOf({search}), std::vector<int>());
    GamePopup::GetTop()->CloseImmediately();

    const auto lobby = UiManager::Instance->GetPopup<LobbyPanel>();
    // The penance runs out while the lobby is inactive, so the lock has to be removed once it is
    // active again.
    lobby->object->SetActive(false);
    RunFrames(40);
    lobby->object->SetActive(true);
    RunFrames(2);
    EXPECT_EQ(Button(), name);
    EXPECT_FALSE(Player::Find("Battle/Lock"));
    TapBattle();
    EXPECT_EQ(AskedOf({search}), std::vector{search});
}

TEST_F(MatchmakingTest, ALongPenanceSaysItsHours) {
    PenanceReply penance;
    penance.TPA = (NetworkManager::GetServerTime() + TimeSpan::FromSeconds(7200)).ToString();
    UiManager::Instance->ShowPopup<LobbyPanel>();  // which asks again
    Receive(NetworkKey::Penance, ToJson(penance));
    RunFrames(2, 0.02f);
    // Two hours less a moment read 1:59:59 or a little under; the last digit is left open for the
    // time the test itself takes.
    EXPECT_TRUE(TextOf("Battle/Lock/Left").starts_with("1:59:5")) << TextOf("Battle/Lock/Left");
}

TEST_F(MatchmakingTest, WhoFindsNobodyGoesBackToTheModeThatFoundAMatch) {
    auto& saved = SaveLoadData::Data;
    player->CurrentCharacterLevel = 10;
    saved.LastGameModePlay = GameMode::CONTENTION;
    saved.LastGameModeFound = GameMode::TEAM_DEATH;
    TapBattle();
    Receive(search, "{}");
    ReceiveRefusal(NetworkKey::MatchFound, R"({"EC": 12})");
    EXPECT_FALSE(LobbyPanel::IsAutoMatching);
    EXPECT_EQ(saved.LastGameModePlay, GameMode::TEAM_DEATH);
    EXPECT_EQ(TextOf("LobbyPanel/Mode/Name"), LocalizeSystem::GetGameModeName(GameMode::TEAM_DEATH));

    RunFrames(30);
    finger.Tap("ConfirmPopup/Confirm");
    RunFrames(30);
    // Now the mode played is also the one that last found a match, so going back to it would
    // change nothing, and RANDOM is taken.
    saved.LastGameModePlay = saved.LastGameModeFound = GameMode::CONTENTION;  // there were people yesterday
    TapBattle();
    Receive(search, "{}");
    ReceiveRefusal(NetworkKey::MatchFound, R"({"EC": 12})");
    EXPECT_EQ(saved.LastGameModePlay, GameMode::RANDOM);
}

TEST_F(MatchmakingTest, WithoutTheDataOfMatchesNobodySearches) {
    // Waits for the real loading to end, which could otherwise overwrite the failure set by hand
    // below.
    RunUntil([] { return GameData::LoadGameplayDataState == GameData::LoadGameplayDataState_LoadSuccess; });
    GameData::LoadGameplayDataState = GameData::LoadGameplayDataState_LoadFailed;
    TapBattle();
    EXPECT_EQ(TextOf("ConfirmPopup/Message"),
              LocalizeSystem::GetText(StringKey::Loading_data_gameplay_failed));
    EXPECT_EQ(AskedOf({search}), std::vector<int>());
    RunFrames(3);
    finger.Tap("ConfirmPopup/Confirm");
    // Confirming loads the data again and then goes on to search without another tap.
    RunUntil([] { return LobbyPanel::IsAutoMatching; });
    EXPECT_EQ(AskedOf({search}), std::vector{search}) << "it could be loaded this time";
}
