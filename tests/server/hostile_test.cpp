// What guests have tried to bring the server down, to take what belongs to others, or to get money for
// nothing.

#include "engine/data/random.h"
#include "engine/log/log.h"
#include "game/data/account_records.h"
#include "game/data/character_records.h"
#include "game/data/friend_records.h"
#include "game/data/match_result_records.h"
#include "game/data/ranking_records.h"
#include "game/data/reward_records.h"
#include "game/data/room_records.h"
#include "game/data/shop_records.h"
#include "game/data/sign_in_records.h"
#include "game/data/social_records.h"
#include "server/web_site.h"
#include "tests/server/test_player.h"

namespace {

class Hostile : public ServerTest {
protected:
    // An EC of 0 means that the request was granted; the tests compare other values with 0 or with
    // a given Reason.
    int CodeOf(int key, const auto& request) { return Ask(key, request).EC; }
    void Search(const std::string& name, const std::string& mode = "TEAM_DEATH") {
        // Makes this player the current one, so that Player, Hero and Heard speak of him after the
        // search.
        TalkAs(name);
        EXPECT_EQ(CodeOf(NetworkKey::AutoMatch, AutoMatchRequest{mode}), 0);
    }
    /// Whether two people still meet.
    void ExpectMatchesGoOn() {
        // Both sign in before either searches. No time is passed after the second search, so the
        // two must meet at once instead of each getting a room of his own, as a lone searcher does
        // after 20 seconds.
        for (const auto name : {"Ada1", "Bob1"}) SignIn(name);
        for (const auto name : {"Ada1", "Bob1"}) Search(name);
        EXPECT_EQ(Heard<RoomRecord>(NetworkKey::Room).P.size(), 2u);
    }
    /// The whole of it, as an exact part of the money that there is.
    std::int64_t Booked(const std::string& purse) {
        // Over no rows, sum gives NULL, which ifnull turns into 0. The result equals the balance
        // of a purse only if each change to it, the first one included, has been booked.
        auto rows =
            server.database.Ask("SELECT ifnull(sum(change), 0) FROM money WHERE account = ?1 AND purse = ?2",
                                {Player().Id, purse});
        rows.Next();
        return rows.Number(0);
    }
};

TEST_F(Hostile, WhoGoesWhileHeSearchesOrPlaysLeavesTheOthersTheirMatch) {
    SignIn("Gone1");
    Search("Gone1");
    // His search is still open when the hero vanishes. Hero1 must not be matched with him, and
    // after 20 seconds has to be the host of his own room.
    EXPECT_EQ(CodeOf(NetworkKey::DeleteCharacter, DeleteCharacterRequest{"Gone1"}), 0);
    Search("Hero1");
    Pass(20);
    EXPECT_EQ(Heard<RoomRecord>(NetworkKey::Room).H, "Hero1");

    SignIn("Gone2");
    Search("Gone2", "CONTENTION");
    SignIn("Stays2");
    Search("Stays2", "CONTENTION");
    Pass(5);
    TalkAs("Gone2");
    EXPECT_EQ(Ask(NetworkKey::DeleteAccount).EC, 0);
    TalkAs("Stays2");
    // Walks through the match second by second. With one account gone, 400 seconds still have to
    // be enough for the match to end and release the player who stayed.
    for (int i = 0; i < 400; ++i) Pass(1);
    EXPECT_FALSE(server.rooms.Of(Player().Id)) << "the match has no end";
    ExpectMatchesGoOn();
}

TEST_F(Hostile, AnAccountThatCannotBeReadIsNobodyElsesTrouble) {
    for (const auto name : {"Wolf1", "Wolf2"}) {
        SignIn(name);
        EXPECT_EQ(CodeOf(NetworkKey::FriendService, FriendServiceRequest{.FI = name, .FN = "Ann"}), 0);
    }
    // Player is Wolf2 here, the last to sign in. His stored record now holds an object where a
    // number belongs, while his running session keeps its account.
    server.database.Run("UPDATE accounts SET record = '{\"Gems\": {}}' WHERE id = ?1", {Player().Id});
    server.database.Run("DROP TABLE profiles");  // earlier versions had none
    // Opening a second server on the same folder has to bring the dropped table back from the
    // accounts. Wolf2 cannot be read, so one of the two wolves is found, and the failure has to be
    // logged.
    const GameServer newer(folder.path);
    EXPECT_EQ(Ask<FriendSearchReply>(NetworkKey::FriendSearch, FriendSearchRequest{"wolf", 2}).FRS.size(),
              1u);
    EXPECT_FALSE(TakeLoggedErrors().empty());

    // An item that there is no more keeps its owner from matches, not those who search with him.
    Search("Wolf2");
    // Hero is still Wolf2, whose search is already open. Changing the kinds now means that the
    // trouble shows only when the match is made with Wolf1.
    for (auto& item : Hero().Items) item.Kind = 123'456;
    Search("Wolf1");
    EXPECT_EQ(Heard<RoomRecord>(NetworkKey::Room).H, "Wolf1");
    EXPECT_FALSE(TakeLoggedErrors().empty());
    ExpectMatchesGoOn();
}

TEST_F(Hostile, ASecondAccountOnOneConnectionIsRefused) {
    // Makes the account directly in the server's store and then logs in to it over the session
    // that already belongs to Hero1.
    const auto login = [this](const std::string& guest) {
        const auto known = server.accounts.SignUpGuest(guest, guest);
        return CodeOf(NetworkKey::Login, LoginRequest{.Un = known.user, .Pw = known.password});
    };
    EXPECT_NE(login("Other1"), 0);
    EXPECT_EQ(Player().PlayerId, "Hero1");
    // Logging in again to the account that the session already has is no second account, so it is
    // granted.
    EXPECT_EQ(login("Hero1"), 0);
}

TEST_F(Hostile, WhoDoesNotSignInIsSentAway) {
    int closed = 0;
    const auto idle = std::make_shared<Session>(Session{.close = [&] { ++closed; }});
    server.AwaitSignIn(idle);
    // This session is already signed in, so waiting for it must not close it. Its close function
    // is set to fail the test if it is called.
    server.AwaitSignIn(session);
    session->close = [] { ADD_FAILURE() << "a player was sent away"; };
    Pass(30);
    EXPECT_EQ(closed, 0);
    // Together 70 seconds have passed: the idle session is open after 30, and has been closed
    // exactly once by now.
    Pass(40);
    EXPECT_EQ(closed, 1);
}

TEST_F(Hostile, GuessesNeedTheirTime) {
    SignIn("Host1");
    ASSERT_EQ(CodeOf(NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE", 0, "0731"}), 0);
    const auto room = Heard<RoomRecord>(NetworkKey::Room).TId;
    for (const auto name : {"Thief1", "Thief2"}) {  // another account from the same machine has no more
        SignIn(name);
        session->host = "10.0.0.7";
        // The guesses run from "0" to "19", so none of them is "0731". After them even the right
        // password is refused, or else guessing on would still pay.
        for (int i = 0; i < 20; ++i) Ask(NetworkKey::JoinRoom, JoinRoomRequest{room, std::to_string(i)});
        EXPECT_NE(CodeOf(NetworkKey::JoinRoom, JoinRoomRequest{room, "0731"}), 0);
    }
    SignIn("Friend1");
    // Friend1 is not given the thieves' host, so their guesses must not lock him out of the same
    // room.
    EXPECT_EQ(CodeOf(NetworkKey::JoinRoom, JoinRoomRequest{room, "0731"}), 0);
    TalkAs("Thief1");
    Pass(60);
    EXPECT_EQ(CodeOf(NetworkKey::JoinRoom, JoinRoomRequest{room, "0731"}), 0);

    // The copy keeps the host of Thief1 but has no account and speaks to the login server, so the
    // sign-ups below count for one machine.
    const auto visitor = std::make_shared<Session>(*session);
    visitor->server = ServerKind::Login;
    visitor->account = {};
    session = visitor;
    int made = 0;
    for (int i = 0; i < 300; ++i)
        made += CodeOf(NetworkKey::LoginGuest, SignInRequest{.PID = "guest " + std::to_string(i)}) == 0;
    // Of 300 new guests from one host the first 100 are made. "guest 1" is among these, so it can
    // still sign in after the limit is reached.
    EXPECT_EQ(made, 100);
    EXPECT_EQ(CodeOf(NetworkKey::LoginGuest, SignInRequest{.PID = "guest 1"}), 0) << "who is known comes in";
}

TEST_F(Hostile, NobodyKeepsTheServerBusyWithKeys) {
    const Deployment deployment;
    Handshakes handshakes;
    WebSite site(folder.path, "http://127.0.0.1:1", deployment, handshakes, server);
    const auto answer = [&](const std::string& host) {
        return FromJson<Respond>(site.Answer({host, true, "/config/connect", "device=x&ps=x"}).body).EC;
    };
    for (int i = 0; i < 300; ++i) answer("10.0.0.7");
    EXPECT_EQ(answer("10.0.0.7"), Reason::CannotDoNow);
    // The form holds no proper secret, so this host may well be refused too, but not for the
    // number of its attempts.
    EXPECT_NE(answer("10.0.0.8"), Reason::CannotDoNow);
}

TEST_F(Hostile, LockedRoomsHideNoOthers) {
    const auto open = [this](const std::string& name, const std::string& password) {
        SignIn(name);
        EXPECT_EQ(CodeOf(NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE", 0, password}), 0);
    };
    // There are 251 rooms in the end: 100 locked, one open, 150 locked. The list stops at 200, and
    // the open room has to come first although it is neither the oldest nor the newest.
    for (int i = 0; i < 100; ++i) open("Old" + std::to_string(i), "1");
    const auto hidden = Heard<RoomRecord>(NetworkKey::Room).TId;
    open("Honest1", "");
    for (int i = 0; i < 150; ++i) open("New" + std::to_string(i), "1");
    const auto list = Ask<RoomListReply>(NetworkKey::RoomList).LR;
    ASSERT_EQ(list.size(), 200u);
    EXPECT_EQ(list[0]->H, "Honest1");
    // Asking by number finds a locked room as well.
    EXPECT_EQ(Ask<RoomListReply>(NetworkKey::FindRoom, FindRoomRequest{hidden}).LR.size(), 1u);
}

TEST_F(Hostile, LongTextsAreNobodysProfile) {
    const std::string picture(60'000, 'x');
    EXPECT_NE(
        CodeOf(NetworkKey::FriendService, FriendServiceRequest{.FI = "Hero1", .FN = "Ann", .AT = picture}),
        0);
    EXPECT_NE(CodeOf(NetworkKey::FriendService, FriendServiceRequest{.FI = "Hero1", .FN = picture}), 0);
    // All 501 ids are the same, so it is their count in the request that matters, not how many
    // heroes they name.
    const std::vector<std::string> ids(501, "Hero1");
    EXPECT_NE(CodeOf(NetworkKey::FriendList, FriendListRequest{ids}), 0);
}

TEST_F(Hostile, WhoFloodsTheChatLosesHisOwnMessagesOnly) {
    ServiceMessage honest{.SenderId = "Ann", .Text = "hello"};
    // Ann writes first, so dropping simply the oldest messages of the channel would lose hers
    // before those of the bot.
    server.chats.Add("Thai_1", honest, now);
    for (int i = 0; i < 1500; ++i) {
        ServiceMessage spam{.SenderId = "Bot", .Text = "spam"};
        server.chats.Add("Thai_1", spam, now);
    }
    // A comparison is 1 or 0 in SQL, so this sum counts the rows of Ann. Of 1501 messages at most
    // 1100 may be left, hers among them.
    auto rows = server.database.Ask("SELECT count(*), sum(sender = 'Ann') FROM messages");
    rows.Next();
    EXPECT_LE(rows.Number(0), 1100);
    EXPECT_EQ(rows.Number(1), 1);
}

// Only its player sees a match against bots. Boasting all the time, he gets as much of many short ones as
// of the few that fit into the same time.
TEST_F(Hostile, ShortMatchesBringNoMoreThanLongOnes) {
    Random::engine.seed(1);  // luck with the cards is no income
    const auto income = [this](const std::string& name, int matches, double seconds) {
        SignIn(name);
        // Has to be a copy, since the matches change the hero and the gain is a difference.
        const auto before = Hero();
        for (int i = 0; i < matches; ++i) {
            Search(name);
            Pass(20);
            Pass(seconds);
            OfflineResultRequest report;
            report.resultUser->N = report.MW = name;
            // The report is the same for a match of 40 seconds as for one of 150, so a reward that
            // trusted it would grow with the number of matches.
            report.resultUser->K = 30;
            report.resultUser->MP = 10'000;
            report.Kills = "30|0";
            EXPECT_EQ(Ask<OfflineResultReply>(NetworkKey::OfflineResult, report).EC, 0);
        }
        return std::array{static_cast<double>(Hero().Gold - before.Gold),
                          static_cast<double>(Hero().Stars - before.Stars),
                          static_cast<double>(server.scores.ScoreOf(Hero().Id, RankingPeriod::DAILY,
                                                                    RankCategory::SCORE, now)),
                          static_cast<double>(server.scores.ScoreOf(Hero().Id, RankingPeriod::DAILY,
                                                                    RankCategory::KILL, now))};
    };
    // Five matches of 150 seconds are 750 seconds of play, and 18 of 40 are 720. Gold, stars,
    // score and kills of the hasty player may be at most a fifth above those of the patient one.
    const auto patient = income("Long1", 5, 150), hasty = income("Short1", 18, 40);
    for (std::size_t i = 0; i < patient.size(); ++i) EXPECT_LE(hasty[i], patient[i] * 1.2) << "thing " << i;
}

TEST_F(Hostile, AClockThatWasSetBackGivesNothingAgain) {
    const PurchaseRequest free{302};
    EXPECT_EQ(CodeOf(NetworkKey::Purchase, free), 0);
    const auto bought = now;
    // An earlier day is a different day too, but it must not open the free daily offer again.
    now = bought - TimeSpan::FromDays(2);
    EXPECT_NE(CodeOf(NetworkKey::Purchase, free), 0);
    // With the counts cleared he buys at the earlier time. Returning to the later day must then
    // not count as a new day.
    for (auto& purchase : Player().Purchases) purchase.Count = 0;
    EXPECT_EQ(CodeOf(NetworkKey::Purchase, free), 0);
    now = bought;
    EXPECT_NE(CodeOf(NetworkKey::Purchase, free), 0);
}

TEST_F(Hostile, TheBookOfMoneyKnowsAllOfIt) {
    // What an account starts with has to be booked as well, or the sums would be short from the
    // beginning.
    EXPECT_EQ(Booked("gems"), Player().Gems);
    EXPECT_EQ(Booked("gold of Hero1"), Hero().Gold);
    Own(goldKind, 9000);
    // Three ways in which money moves: an offer costs gold, a race has an entry fee, and mails
    // bring gifts. The book must agree with the purse after them.
    Ask(NetworkKey::Purchase, PurchaseRequest{111});
    Ask(NetworkKey::JoinRace);
    Ask(NetworkKey::MailAttachments, MailRequest{});
    EXPECT_EQ(Booked("gold of Hero1"), Hero().Gold);
    auto rows = server.database.Ask("SELECT change, balance, request FROM money WHERE why = 'offer 111'");
    ASSERT_TRUE(rows.Next());
    EXPECT_EQ(rows.Number(0), -4000);
    EXPECT_EQ(rows.Number(2), NetworkKey::Purchase);

    SignIn("Hero1");  // what he has is not new
    EXPECT_EQ(Booked("gold of Hero1"), Hero().Gold);
    EXPECT_EQ(CodeOf(NetworkKey::DeleteCharacter, DeleteCharacterRequest{"Hero1"}), 0);
    // Deleting a hero books out what he still had, so the changes of his purse add up to nothing.
    EXPECT_EQ(Booked("gold of Hero1"), 0);
}

}  // namespace
