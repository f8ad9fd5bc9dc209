/*
 * Drives the game server through rooms, from opening and joining to host changes, lost connections
 * and chat, and checks the answers and the news sent out. Each request goes out as the current
 * speaker, who stays the same until As or SignIn names another, so the order of lines decides who
 * asks. An EC of 0 means accepted. News to all the players lands in one shared record, so one
 * change in a room of two shows up twice.
 */
#include "game/data/match_records.h"
#include "game/data/room_records.h"
#include "game/data/social_records.h"
#include "tests/server/test_player.h"

namespace {

/// Ada1, Bob1 and Cem1; Ada1 has opened a room with the password 12.
class RoomsTest : public ServerTest {
public:
    RoomsTest() {
        for (const auto name : {"Ada1", "Bob1", "Cem1"}) SignIn(name);
        // A constructor cannot use gtest's ASSERT macros, so a refusal here is recorded and the
        // test body still runs. Ada1 is left as the speaker with whom each test begins.
        EXPECT_EQ(
            As("Ada1").Ask(NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE", 2, "12"}).EC, 0);
        room = Heard<RoomRecord>(NetworkKey::Room).TId;
    }

    // Returns the fixture so that a request can follow in the same expression.
    RoomsTest& As(const std::string& name) {
        TalkAs(name);
        return *this;
    }
    int Join(const std::string& password = "12") {
        return Ask(NetworkKey::JoinRoom, JoinRoomRequest{room, password}).EC;
    }
    int ChangeTeam(int team) { return Ask(NetworkKey::ChangeTeam, ChangeTeamRequest{team}).EC; }
    int Start() { return Ask(NetworkKey::StartMatch, StartMatchRequest{2}).EC; }
    int Kick(const std::string& name) { return Ask(NetworkKey::KickPlayer, KickPlayerRequest{name}).EC; }

    std::int64_t room = 0;
};

TEST_F(RoomsTest, PlayersMeetChooseTeamsAndBegin) {
    EXPECT_EQ(ChangeTeam(1), 0);
    EXPECT_NE(Start(), 0);
    EXPECT_NE(As("Bob1").Join("13"), 0);
    EXPECT_EQ(Join(), 0);
    EXPECT_EQ(HeardKeys(), (std::vector<int>{NetworkKey::Room, NetworkKey::PlayerJoined}));
    const auto seen = Heard<RoomRecord>(NetworkKey::Room);
    EXPECT_EQ(seen.H, "Ada1");
    EXPECT_EQ(seen.P.size(), 2u);
    EXPECT_EQ(seen.S, RoomState::Idle);
    EXPECT_EQ(seen.GameMode, GameMode::TEAM_DEATH_PRACTICE);

    EXPECT_EQ(ChangeTeam(2), 0);
    EXPECT_EQ(HeardKeys(), std::vector<int>(2, NetworkKey::TeamChanged));
    EXPECT_NE(As("Ada1").Start(), 0);  // Bob1 is not ready
    EXPECT_EQ(As("Bob1").Ask(NetworkKey::Ready).EC, 0);
    EXPECT_EQ(HeardKeys(), std::vector<int>(2, NetworkKey::ReadyChanged));
    EXPECT_NE(Start(), 0);  // and no host

    EXPECT_EQ(As("Ada1").Start(), 0);
    // As plain ints, these let the braces below deduce std::vector<int>.
    const int countdown = NetworkKey::MatchCountdown, place = NetworkKey::PlayerSpawned;
    // Two players hear one countdown each, and each hears both players placed: 2 + 2 * 2 = 6.
    EXPECT_EQ(HeardKeys(), (std::vector{countdown, countdown, place, place, place, place}));
    EXPECT_EQ(Heard<MatchCountdownNews>(countdown).MI, 2);
    // Cem1 gives the right password, so only the begun match can keep him out.
    EXPECT_TRUE(As("Cem1").Join() == Reason::RoomClosed) << "there is such a room";
    EXPECT_NE(As("Ada1").Kick("Bob1"), 0);
}

TEST_F(RoomsTest, OnlyTheHostRulesAndAnotherTakesHisPlace) {
    EXPECT_EQ(As("Bob1").Join(), 0);
    EXPECT_EQ(As("Cem1").Join(), 0);
    EXPECT_NE(Kick("Bob1"), 0);
    EXPECT_NE(Ask(NetworkKey::ChangeHost, ChangeHostRequest{"Cem1"}).EC, 0);
    const RoomSettingsRequest settings{"OCCUPY_PRACTICE", 1, ""};
    EXPECT_NE(Ask(NetworkKey::RoomSettings, settings).EC, 0);
    EXPECT_EQ(As("Ada1").Ask(NetworkKey::RoomSettings, settings).EC, 0);
    EXPECT_EQ(Heard<RoomSettingsChangedNews>(NetworkKey::RoomSettingsChanged).GID, "OCCUPY_PRACTICE");
    // Ada1 is still speaking and is the host, so it is the settings that are refused, not the
    // sender.
    for (const auto& impossible :
         {RoomSettingsRequest{"OCCUPY_PRACTICE", 9, ""}, RoomSettingsRequest{"OCCUPY", 1, ""},
          RoomSettingsRequest{"RANDOM", 0, ""}, RoomSettingsRequest{"OCCUPY_PRACTICE", 1, "<b>"}})
        EXPECT_NE(Ask(NetworkKey::RoomSettings, impossible).EC, 0);

    EXPECT_EQ(Kick("Bob1"), 0);
    // Two who stay and the one kicked make three.
    EXPECT_EQ(HeardKeys(), std::vector<int>(3, NetworkKey::PlayerLeft));  // he too
    EXPECT_EQ(Kick("Bob1"), 0) << "he has left before the host has confirmed it";
    EXPECT_EQ(As("Bob1").Join(""), 0);
    server.Leave(players["Ada1"]);
    // H in this news names the host after the departure. Cem1 follows Ada1 because Bob1 was kicked
    // and came in again behind him.
    EXPECT_EQ(Heard<PlayerLeftNews>(NetworkKey::PlayerLeft).H, "Cem1");
    EXPECT_EQ(Heard<HostChangedNews>(NetworkKey::HostChanged).H, "Cem1");
    EXPECT_EQ(As("Cem1").Kick("Bob1"), 0);
    // Cem1 is the last one inside, and his leaving by request ends the room.
    Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{});
    EXPECT_TRUE(Ask<RoomListReply>(NetworkKey::RoomList).LR.empty());
}

TEST_F(RoomsTest, WhoLosesHisConnectionComesBackAsWhoHeWas) {
    // Alone, Ada1 leaves an empty room that must outlast her; with Bob1 inside, she must get her
    // place back from him.
    for (const bool isAlone : {true, false}) {
        if (!isAlone) {
            EXPECT_EQ(As("Bob1").Join(), 0);
        }
        server.Leave(players["Ada1"]);
        SignIn("Ada1");
        EXPECT_EQ(Join(""), 0) << "he has been inside";
        // Keeps the password 12, which Bob1's later joins give.
        EXPECT_EQ(Ask(NetworkKey::RoomSettings, RoomSettingsRequest{"OCCUPY_PRACTICE", 1, "12"}).EC, 0)
            << "he is the host";
    }
    for (const int team : {1, 2}) As(team == 1 ? "Ada1" : "Bob1").ChangeTeam(team);
    As("Bob1").Ask(NetworkKey::Ready);
    server.Leave(players["Bob1"]);
    SignIn("Bob1");
    EXPECT_EQ(Join(), 0);
    // Bob1 has repeated neither his team nor his readiness since signing in again, so both must
    // have been kept.
    EXPECT_EQ(As("Ada1").Start(), 0) << "all are ready, and in their teams";
}

TEST_F(RoomsTest, NobodyWaitsForLongForWhoHasPutHisPhoneAway) {
    const auto beAway = [this] { As("Ada1").Ask(NetworkKey::PlayerIdle); };
    beAway();
    Pass(40);
    EXPECT_EQ(As("Bob1").Ask<RoomListReply>(NetworkKey::RoomList).LR.size(), 1u) << "friends still find him";
    EXPECT_EQ(Join(), 0);
    EXPECT_EQ(Heard<RoomRecord>(NetworkKey::Room).H, "Ada1");
    // Drops the news of the join, so that what follows comes from the waiting alone.
    heard.clear();
    Pass(40);
    EXPECT_EQ(Heard<HostChangedNews>(NetworkKey::HostChanged).H, "Bob1");
    SignIn("Ada1");
    EXPECT_EQ(Join(), 0);
    EXPECT_EQ(Heard<HostChangedNews>(NetworkKey::HostChanged).H, "Ada1");

    beAway();
    Pass(20);
    // Ada1 is still the speaker from beAway. The waits of 20 and 40 together exceed the 40 that
    // cost her the place above, so her request must have ended the first wait.
    Ask(NetworkKey::ServerTime);  // he is back
    heard.clear();
    Pass(40);
    EXPECT_TRUE(heard.empty());
}

TEST_F(RoomsTest, WhoComesWhileTheHostIsAwayRulesUntilHeIsBack) {
    server.Leave(players["Ada1"]);
    const auto found = As("Bob1").Ask<RoomListReply>(NetworkKey::FindRoom, FindRoomRequest{room}).LR;
    ASSERT_EQ(found.size(), 1u) << "he has told its number";
    EXPECT_EQ(found[0]->H, "Ada1");
    EXPECT_EQ(As("Bob1").Join(), 0);
    EXPECT_EQ(Heard<RoomRecord>(NetworkKey::Room).H, "Bob1");
    SignIn("Ada1");
    EXPECT_EQ(Join(), 0);
    EXPECT_EQ(Heard<HostChangedNews>(NetworkKey::HostChanged).H, "Ada1");

    // Ada1 goes first, so Bob1 is the last one inside, yet the place must still be hers
    // afterwards.
    for (const auto name : {"Ada1", "Bob1"}) server.Leave(players[name]);
    for (const auto name : {"Ada1", "Bob1"}) {
        SignIn(name);
        EXPECT_EQ(Join(), 0);
    }
    EXPECT_EQ(As("Ada1").Kick("Bob1"), 0) << "he rules on when all have lost their line at once";
}

TEST_F(RoomsTest, TheListShowsWhoIsWhereButNoPasswords) {
    const auto list = As("Bob1").Ask<RoomListReply>(NetworkKey::RoomList).LR;
    ASSERT_EQ(list.size(), 1u);
    EXPECT_EQ(list[0]->RID, room);
    EXPECT_EQ(list[0]->H, "Ada1");
    EXPECT_EQ(list[0]->NP, 1);
    EXPECT_TRUE(list[0]->RP);
    // The quotes are part of the search, so a 12 within a number such as the room's does not
    // count.
    EXPECT_EQ(ToJson(*list[0], JsonForm::Full).find("\"12\""), std::string::npos);
}

TEST_F(RoomsTest, WhoHasLeftHearsTheRoomNoMore) {
    const auto channel = "Room_Chat_" + std::to_string(room);
    EXPECT_NE(As("Bob1").Ask(NetworkKey::JoinChannel, ChannelRequest{channel, {}}).EC, 0);
    Join();
    for (const auto name : {"Ada1", "Bob1"})
        EXPECT_EQ(As(name).Ask(NetworkKey::JoinChannel, ChannelRequest{channel, {}}).EC, 0);
    As("Ada1").Kick("Bob1");
    Ask(NetworkKey::SendMessage, ServiceMessage{.ChannelName = channel, .Text = "at last"});
    // A single entry means that Ada1 alone hears her message, though Bob1 had joined the channel
    // before the kick.
    EXPECT_EQ(HeardKeys(), std::vector<int>{NetworkKey::MessageReceived});
}

}  // namespace
