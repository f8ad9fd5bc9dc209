#include "game/data/room_records.h"
#include "game/match/gameplay_controller.h"
#include "game/match/reconnect_popup.h"
#include "game/net/network_manager.h"
#include "tests/journeys/company.h"
#include "tests/journeys/network.h"

/// The match of two people comes to a sudden end. Bob is its host.
class LostMatch : public Company {
protected:
    void BeginMatch() {
        EnterLobby();
        bob.Ask(NetworkKey::CreateRoom, Request57{"TEAM_DEATH_PRACTICE"});
        const auto room = BobHears<Respond29>(NetworkKey::Room).TId;
        bob.Ask(NetworkKey::ChangeTeam, Request27{1});
        auto& session = *NetworkManager::Instance;
        session.SendDataToServer(NetworkKey::JoinRoom, Request59{.RID = room}, {}, 5, 1);
        ASSERT_TRUE(WaitUntil([&] { return bool(session.RoomInfoRespondData); }));
        session.ChangeTeam(2, {});
        session.SendDataToServer(NetworkKey::Ready, nullptr, {}, 5, 1);
        ASSERT_TRUE(WaitUntil([&] { return bob.Ask(NetworkKey::StartMatch, Request29{}).EC == 0; }));
        ExpectToPlay();
        gold = NetworkManager::PlayerData->G;
    }
    static void ExpectToPlay() {
        ASSERT_TRUE(WaitUntil([] { return bool(GameplayController::Instance); }));
        const auto isPlaying = [] { return GameplayController::State == GameplayState::Playing; };
        EXPECT_TRUE(WaitUntil(isPlaying) || WaitUntil(isPlaying));  // the countdown takes 10 seconds
    }
    void ExpectLobby() {
        WaitFor("LobbyPanel/Battle");
        EXPECT_EQ(NetworkManager::PlayerData->G, gold);
        EXPECT_EQ(NetworkManager::Instance->MatchId, 0);
    }

    std::int64_t gold = 0;
};

TEST_F(LostMatch, WaitsForThePlayerButNotForTheServer) {
    BeginMatch();
    Restart();
    Tap("ConfirmPopup/Confirm");  // he wants to come back
    ExpectToPlay();

    server.Kill();
    WaitFor("ReconnectPopup/Seconds");
    server.Start();
    Tap("ConfirmPopup/Confirm");  // its matches are lost
    ExpectLobby();
}

TEST_F(LostMatch, GoesOnWhenTheNetworkIsBack) {
    BeginMatch();
    isNetworkDown = true;
    server.Pause(true);
    WaitFor("ReconnectPopup/Seconds");
    isNetworkDown = false;
    server.Pause(false);
    EXPECT_TRUE(WaitUntil([] {
        return GameplayController::State == GameplayState::Playing && !ReconnectPopup::IsReconnecting;
    }));
    EXPECT_FALSE(Player::Find("ConfirmPopup"));
    EXPECT_EQ(NetworkManager::Instance->PlayersInRoom.size(), 2u);
}

TEST_F(LostMatch, IsCancelledWhenNobodyElseIsLeft) {
    BeginMatch();
    bob.Ask(NetworkKey::LeaveRoom, Request30{Request30::LeaveRoomType_PlayerLeave});
    Tap("ConfirmPopup/Confirm");
    ExpectLobby();
}
