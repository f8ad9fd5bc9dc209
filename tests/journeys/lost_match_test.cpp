/*
 * Breaks off matches between the player and Bob, a second client steered by the test, at different
 * stages: before the start, on the way in, in the middle and at the very end. The connection is
 * lost in several ways, which differ in what survives: a killed server forgets its matches, a
 * paused one keeps them but does not answer, and a cut or closed connection leaves the server
 * running. BeginMatch notes the player's gold once the match runs, and ExpectLobby compares it
 * after a match that must neither pay nor cost anything.
 */
#include "engine/storage/file.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/room_records.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/countdown_respawn_popup.h"
#include "game/match/gameplay_controller.h"
#include "game/net/network_manager.h"
#include "game/player/local_player_controller.h"
#include "game/rooms/room_entrance.h"
#include "game/startup/reconnect_popup.h"
#include "tests/journeys/company.h"
#include "tests/journeys/network.h"

/// The match of two people comes to a sudden end. Bob is its host.
class LostMatch : public Company {
protected:
    void BeginMatch() {
        EnterLobby();
        FightBob();
        ExpectToPlay();
        gold = NetworkManager::PlayerData->G;
    }
    static void ExpectToPlay() {
        ASSERT_TRUE(WaitUntil([] { return bool(GameplayController::Instance); }));
        const auto isPlaying = [] { return Gameplay::Current->State == GameplayState::Playing; };
        EXPECT_TRUE(WaitUntil(isPlaying) || WaitUntil(isPlaying));  // the countdown takes 10 seconds
    }
    // The invitation is handed straight to the program, as if the server had sent it, and its
    // popup must appear. That popup stays open, so this belongs at the end of a test.
    void ExpectLobby() {
        WaitFor("LobbyPanel/Battle");
        EXPECT_EQ(NetworkManager::PlayerData->G, gold);
        EXPECT_EQ(NetworkManager::Instance->MatchId, 0);
        NetworkManager::Instance->DispatchMessage(NetworkKey::RoomInvitation, R"({"N":"Ploy","RID":5})");
        WaitFor("ConfirmPopup/Confirm");  // he is free to accept
    }

    // Makes the first death end the match. The two settings are put right behind the first brace
    // of the server's file, so "{" becomes "{"MTDSM": 1, "MTDSW": 0," and the rest follows
    // unchanged. The server is started again to run with them, which ends Bob's connection, so he
    // must sign in again before the match can begin.
    void LoseByTheFirstDeath() {
        const auto settings = OwnContentOfTheServer("tables") + "/remote_config.json";
        auto text = ReadFile(settings);
        ReplaceFile(settings, text.replace(text.find('{'), 1, R"({"MTDSM": 1, "MTDSW": 0,)"));
        server.Kill();
        server.Start();
        bob.SignInAgain();
        BeginMatch();
        NetworkManager::Instance->SendDataToServer(NetworkKey::Fall, FallRequest{255}, {}, 5, 1);
    }

    std::int64_t gold = 0;
};

TEST_F(LostMatch, WaitsForThePlayerButNotForTheServer) {
    BeginMatch();
    // Neither whole nor dead. The same test before and after the restart shows that the damage has
    // been kept. The hero is looked up at every call, as the restart builds a new one.
    const auto isHurt = [] {
        const auto& hero = Gameplay::Current->LocalPlayer;
        return hero->Hp > 0 && hero->Hp < static_cast<float>(hero->MaxHp);
    };
    NetworkManager::Instance->SendDataToServer(NetworkKey::Fall, FallRequest{10}, {}, 5, 1);
    EXPECT_TRUE(WaitUntil(isHurt));
    Restart();
    EXPECT_TRUE(WaitUntil([] { return Player::Find("ConfirmPopup/Confirm") && Player::Find("LobbyPanel"); }));
    Pass(0.5f);
    EXPECT_FALSE(Player::Find("Tutorial/Skip")) << "a hint covers the question";
    Tap("ConfirmPopup/Confirm");  // he wants to come back
    ExpectToPlay();
    EXPECT_TRUE(WaitUntil(isHurt)) << "he is whole again";

    server.Kill();
    // The program must have noticed the loss before the server is back, or the restart could pass
    // unseen.
    WaitFor("ReconnectPopup/Seconds");
    server.Start();
    WaitFor("ConfirmPopup/Confirm");
    Pass(8);                      // he reads it at leisure
    Tap("ConfirmPopup/Confirm");  // its matches are lost
    // His consent to return comes too late here: the restarted server does not know the match, and
    // the lobby has to vanish before ExpectLobby waits for it, or the old one would satisfy it.
    EXPECT_TRUE(WaitUntil([] { return !Player::Find("LobbyPanel"); })) << "he has to sign in anew";
    ExpectLobby();
}

TEST_F(LostMatch, TellsWhatItHasBroughtToWhoWasAwayAtItsEnd) {
    BeginMatch();
    NetworkManager::Instance->Disconnect();
    // Real time for the server, another process, to see the closed connection before its clock
    // leaps ahead.
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    server.Pass(TimeSpan::FromSeconds(600));
    // Bob's result proves that the match is over before the player starts again. Other messages to
    // him are read and dropped.
    while (bob.Receive().key != NetworkKey::MatchResult) {
    }
    Restart();
    WaitFor("LobbyPanel/Battle");
    EXPECT_TRUE(WaitUntil([] { return bool(Player::Find("Toast/Message")); }));
    EXPECT_GT(NetworkManager::PlayerData->G, gold);
}

// He has just died, and should have come back meanwhile.
TEST_F(LostMatch, GoesOnWhenTheNetworkIsBack) {
    BeginMatch();
    const auto& hero = Gameplay::Current->LocalPlayer;
    NetworkManager::Instance->SendDataToServer(NetworkKey::Fall, FallRequest{255}, {}, 5, 1);
    EXPECT_TRUE(WaitUntil([&] { return hero->LifeState == PlayerLifeState::Die_By_Falling; }));
    isNetworkDown = true;
    // Paused and not killed, so that the match is still in the server's memory when the network
    // returns.
    server.Pause(true);
    WaitFor("ReconnectPopup/Seconds");
    Pass(12);
    isNetworkDown = false;
    server.Pause(false);
    // By now the program may have given up and be offering the button, or be still trying.
    // Pressing inside the poll covers both, also when the button shows up late.
    EXPECT_TRUE(WaitUntil([&] {
        if (Player::Find("ReconnectPopup/Again")) player.Tap("ReconnectPopup/Again");
        return hero->LifeState == PlayerLifeState::Alive && !ReconnectPopup::IsReconnecting;
    }));
    EXPECT_EQ(Gameplay::Current->State, GameplayState::Playing);
    EXPECT_FALSE(CountdownRespawnPopup::IsShowing());
    EXPECT_FALSE(Player::Find("ConfirmPopup"));
    // Two again: nobody is missing after the return and nobody is listed twice.
    EXPECT_EQ(NetworkManager::Instance->PlayersInRoom.size(), 2u);
}

TEST_F(LostMatch, IsCancelledWhenNobodyElseIsLeft) {
    BeginMatch();
    bob.Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{LeaveRoomRequest::LeaveRoomType_PlayerLeave});
    Tap("ConfirmPopup/Confirm");
    ExpectLobby();
}

TEST_F(LostMatch, IsCancelledBeforeItsStart) {
    EnterLobby();
    gold = NetworkManager::PlayerData->G;
    // While the scene is changing, and during the countdown in the new scene. Both are tried in
    // one session, so the second round also shows that a cancelled match does not stand in the way
    // of the next.
    const std::function<bool()> moments[] = {[] { return SceneState::IsChangingScene; },
                                             [] { return bool(Player::Find("CountdownStartPopup")); }};
    for (const auto& isReached : moments) {
        FightBob();
        ASSERT_TRUE(WaitUntil(isReached));
        bob.Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{LeaveRoomRequest::LeaveRoomType_PlayerLeave});
        WaitFor("ConfirmPopup/Confirm");
        // A negative value means that the start still lies ahead, so the notice came before it.
        EXPECT_LT(NetworkManager::SecondsSince(AppState::MatchStartTime), 0) << "he has waited for nobody";
        Tap("ConfirmPopup/Confirm");
        WaitFor("LobbyPanel/Battle");
    }
    ExpectLobby();
}

// Nobody has to tap for the next search.
TEST_F(LostMatch, IsSearchedAnewWhenTheOtherBacksOut) {
    EnterLobby();
    Tap("LobbyPanel/Battle");
    bob.Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"});
    ASSERT_TRUE(WaitUntil([] { return SceneState::IsChangingScene; }));
    bob.Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{LeaveRoomRequest::LeaveRoomType_PlayerLeave});
    WaitFor("ConfirmPopup/Confirm");
    // The popup is left untouched, which shows that the search begins without an answer to it.
    EXPECT_TRUE(WaitUntil([] { return LobbyPanel::IsAutoMatching; }));
}

TEST_F(LostMatch, HasItsResultAlsoWhenTheLineBreaksAtItsEnd) {
    LoseByTheFirstDeath();
    ASSERT_TRUE(WaitUntil([] { return Gameplay::Current->State == GameplayState::GameOver; }));
    server.Kill();
    WaitFor("ReconnectPopup/Seconds");
    Pass(11);
    // Started before the tap, so that the new attempt finds a server that listens.
    server.Start();
    Tap("ReconnectPopup/Again");
    // Either sign ends the wait, and the next check tells them apart: the result is right, a
    // notice about a lost match is not.
    const auto isTold = [] { return Player::Find("ConfirmPopup") || Player::Find("ScoreboardPanel/Next"); };
    EXPECT_TRUE(WaitUntil(isTold));
    EXPECT_FALSE(Player::Find("ConfirmPopup")) << "it was over before";
    LeaveResult();
}

// His friends have begun while he could not hear it.
TEST_F(LostMatch, IsEnteredFromItsRoom) {
    EnterLobby();
    bob.Ask(NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE"});
    const auto room = BobHears<RoomRecord>(NetworkKey::Room).TId;
    RoomEntrance::Instance->Enter(NetworkKey::JoinRoom, JoinRoomRequest{.RID = room});
    Tap("RoomPanel/Ready");
    bob.Ask(NetworkKey::ChangeTeam, ChangeTeamRequest{2});
    // The start may be refused while the player's readiness or the change of team is still on its
    // way, so Bob asks until the reply has an EC of 0.
    ASSERT_TRUE(WaitUntil([&] { return bob.Ask(NetworkKey::StartMatch, StartMatchRequest{}).EC == 0; }));
    NetworkManager::Instance->Disconnect();
    NetworkManager::Instance->SendDataToServer(NetworkKey::PlayerIdle, nullptr, {}, 5, 1);
    ExpectToPlay();
}

// The way into it takes away the popup that is building a new session.
TEST_F(LostMatch, IsPlayedWhenTheLineBreaksOnTheWayIntoIt) {
    // Read before the player enters, so the set does not hold his connection, which is the one to
    // be cut.
    const auto bobs = Connections();
    EnterLobby();
    FightBob();
    ASSERT_TRUE(WaitUntil([] { return SceneState::IsChangingScene; }));
    CutConnections(bobs);
    const auto isConnecting = [] {
        return ReconnectPopup::IsReconnecting &&
               NetworkManager::Instance->GetConnectionState() == ConnectionState::Connecting;
    };
    // On a slow machine the old scene's interface may be gone before the new connection is seen in
    // the making. That counts as reached too, since otherwise the wait would miss its moment.
    ASSERT_TRUE(WaitUntil([&] { return isConnecting() || !UiManager::Instance; }));  // on a slow machine
    // Holds the half-built session open until the change of scene has removed the popup. Answered
    // at once, it could be finished before that, and the case would not arise.
    server.Pause(true);
    ASSERT_TRUE(WaitUntil([] { return !ReconnectPopup::IsReconnecting; }));
    server.Pause(false);
    ExpectToPlay();
    // A team shows that he has been taken into the match itself and has not just arrived in its
    // scene.
    EXPECT_NE(Gameplay::Current->LocalTeamId, 0);
}

// The phone has heard of its start, but was called away before the game could begin it.
TEST_F(LostMatch, LeadsNobodyIntoItWhenItIsOver) {
    const auto bobs = Connections();
    EnterLobby();
    gold = NetworkManager::PlayerData->G;
    FightBob();
    // A plain sleep runs no frames, so the news of the start can arrive without the game acting on
    // it.
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    CutConnections(bobs);
    bob.Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{LeaveRoomRequest::LeaveRoomType_PlayerLeave});
    // First the beginning of the reconnection, then its end. The second condition alone would
    // already hold before the loss is noticed.
    ASSERT_TRUE(WaitUntil([] { return ReconnectPopup::IsReconnecting; }));
    ASSERT_TRUE(WaitUntil([] { return !ReconnectPopup::IsReconnecting; }));
    // Leaves time for a late change of scene, which the next check would then catch.
    Pass(2);
    EXPECT_FALSE(SceneState::IsChangingScene || GameplayController::Instance);
    ExpectLobby();
}

TEST_F(LostMatch, LeadsFriendsBackToTheirRoom) {
    LoseByTheFirstDeath();
    const auto room = NetworkManager::Instance->RoomInfoRespondData->TId;
    Tap("ScoreboardPanel/Next");
    Tap("ScoreboardPanel/NextBattle");
    WaitFor("RoomPanel/Start");
    EXPECT_EQ(NetworkManager::Instance->RoomInfoRespondData->TId, room);
    // Bob gets in with the number noted before, so the room still exists on the server and not
    // just on the player's screen.
    EXPECT_EQ(bob.Ask(NetworkKey::JoinRoom, JoinRoomRequest{room}).EC, 0);
}
