/*
 * Drives the server as a signed-in player through matches against bots, from the search to the
 * paid result, and checks the error codes, the messages he hears and what his hero owns
 * afterwards. FindMatch brings a search into a room, Report builds a result that fits that room,
 * and Pay hands it in. Time moves when Pass is called, in seconds, so a countdown or a penance
 * takes no real waiting. Messages gather in heard, which is cleared before a step whose news is
 * read by position or as a complete list.
 */
#include "engine/log/log.h"
#include "game/data/character_records.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/room_records.h"
#include "server/goods.h"
#include "tests/server/test_player.h"

namespace {

class Matches : public ServerTest {
protected:
    // Clearing heard after the search makes the room record the first message of the two seconds
    // that follow. The match has not started when this returns, so a caller must pass more time
    // before a result is accepted.
    RoomRecord FindMatch() {
        EXPECT_EQ(Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"}).EC, 0);
        heard.clear();
        Pass(2);
        return FromJson<RoomRecord>(heard.at(0).text);
    }
    // Needs a room, so it comes after FindMatch and before anything that takes the room away.
    // Tests that let the match run out build their report first.
    OfflineResultRequest Report(int ownKills, int otherKills) {
        OfflineResultRequest report;
        // The time is copied from the room, so a report kept over the next FindMatch still belongs
        // to the earlier match.
        report.Start_time = Player().Match.Room->T;
        report.resultUser->N = Hero().Name;
        // The team's kills are not all his own: Report(30, 10) gives him 5 kills and his team 30.
        // A K above the team's score would be refused.
        report.resultUser->K = static_cast<std::int16_t>(std::min(ownKills, 5));
        report.resultUser->MP = 400;
        const bool isFirst = Player().Match.Room->P[0]->TI == 1;
        const auto own = std::to_string(ownKills), other = std::to_string(otherKills);
        // Team 1's score stands first, whichever team he is in. Report(30, 10) gives "30|10" in
        // team 1 and "10|30" in team 2.
        report.Kills = isFirst ? own + "|" + other : other + "|" + own;
        return report;
    }
    int Pay(const OfflineResultRequest& report) {
        return Ask<OfflineResultReply>(NetworkKey::OfflineResult, report).EC;
    }
};

TEST_F(Matches, ASearchLeadsIntoARoomWithNineBotsAndTheMatchStartsForAllAtOnce) {
    // With 1000 stars of his own, the floor of 400 below shows that the bots' medals follow his.
    server.Change(session, [](Visit& visit) { visit.PlayedCharacter().Stars = 1000; });
    Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"});
    EXPECT_EQ(HeardKeys(), std::vector<int>{NetworkKey::MatchFound});
    heard.clear();
    Pass(2);
    auto expected = std::vector<int>{NetworkKey::Room, NetworkKey::TeamChanged, NetworkKey::MatchCountdown};
    // One spawn for each of the ten in the room, behind the three other messages. The loop over
    // the places therefore begins at index 3.
    expected.insert(expected.end(), 10, NetworkKey::PlayerSpawned);
    EXPECT_EQ(HeardKeys(), expected);

    const auto room = FromJson<RoomRecord>(heard[0].text);
    EXPECT_EQ(room.H, "Hero1");
    EXPECT_EQ(room.S, RoomState::Waiting);
    OrderedMap<int, int> teams;
    std::map<std::string, int> places;
    for (const auto& player : room.P) {
        ++teams[player->TI];
        EXPECT_EQ(player->SX == 2, player->N != "Hero1");
        EXPECT_FALSE(player->WE.empty());
        EXPECT_GE(player->VarnokStarPoint, 400) << "medals as his own";
    }
    EXPECT_EQ(teams[1], 5);
    EXPECT_EQ(teams[2], 5);
    // Equal texts would share a key, so ten entries mean that no two players begin at the same
    // place.
    for (std::size_t i = 3; i < heard.size(); ++i) ++places[FromJson<PlayerSpawnedNews>(heard[i].text).N];
    EXPECT_EQ(places.size(), 10u);

    heard.clear();
    Pass(2);
    EXPECT_TRUE(heard.empty());
    Pass(1);
    EXPECT_EQ(HeardKeys(), std::vector<int>{NetworkKey::MatchTime});
}

// Bob1 is signed in and could search too, so Hero1 waits 15 seconds without getting bots. Once
// Bob1 searches, the two share a room. After 600 idle seconds Bob1 no longer counts as a likely
// opponent, and a second is enough for bots to come.
TEST_F(Matches, BotsComeWhenNobodyElseIsLikelyTo) {
    const auto search = [this](const char* name) {
        TalkAs(name);
        EXPECT_EQ(Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"}).EC, 0);
    };
    // Match.Room is set for a match against bots, while people who meet are found through
    // server.rooms.
    const auto hasBots = [this] { return bool(Player().Match.Room); };
    SignIn("Bob1");
    search("Hero1");
    for (int seconds = 0; seconds < 15; ++seconds) Pass(1);
    EXPECT_FALSE(hasBots());
    search("Bob1");
    EXPECT_EQ(server.rooms.Of(Player().Id)->members.size(), 2u);
    for (const auto* name : {"Hero1", "Bob1"}) {
        TalkAs(name);
        Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{LeaveRoomRequest::LeaveRoomType_LoadDataGameplayFailed});
    }
    Pass(600);                                    // Bob1 does something else
    for (const auto* name : {"Hero1", "Bob1"}) {  // and then Hero1 plays already
        search(name);
        Pass(1);
        EXPECT_TRUE(hasBots()) << name;
    }
}

TEST_F(Matches, NobodyWaitsForWhomHeCannotMeet) {
    const auto search = [this](const char* name, const char* mode) {
        TalkAs(name);
        EXPECT_EQ(Ask(NetworkKey::AutoMatch, AutoMatchRequest{mode}).EC, 0);
    };
    SignIn("Bob1");
    search("Bob1", "OCCUPY");
    search("Hero1", "TEAM_DEATH");
    Pass(1);
    EXPECT_TRUE(Player().Match.Room) << "with bots";

    SignIn("Cem1");
    // RANDOM keeps a beginner away from zones, so Cem1 gets experience before his search may lead
    // to OCCUPY.
    server.Change(session, [](Visit& visit) { visit.account.Current()->Experience = 100'000; });
    Ask(NetworkKey::StopMatching);
    TalkAs("Bob1");
    Ask(NetworkKey::StopMatching);
    search("Cem1", "RANDOM");
    Pass(1);
    search("Bob1", "OCCUPY");
    ASSERT_TRUE(server.rooms.Of(Player().Id)) << "who takes any mode takes this one";
    EXPECT_EQ(server.rooms.Of(Player().Id)->members.size(), 2u);
}

TEST_F(Matches, ASearcherHearsThatHisMatchCannotBegin) {
    Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"});
    // The trigger aborts each UPDATE of an account, as a full disk would, while reading still
    // works. It is dropped before the end so that later writes succeed again.
    server.database.Run(
        "CREATE TRIGGER full BEFORE UPDATE ON accounts BEGIN SELECT RAISE(ABORT, 'the disk is full'); END");
    Pass(2);
    EXPECT_NE(Heard<Respond>(NetworkKey::MatchFound).EC, 0);
    server.database.Run("DROP TRIGGER full");
    EXPECT_FALSE(TakeLoggedErrors().empty());
}

TEST_F(Matches, AStoppedSearchFindsNothing) {
    Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"});
    Ask(NetworkKey::StopMatching);
    heard.clear();
    // Sixty seconds are far more than the two in which an unstopped search leads to a room.
    Pass(60);
    EXPECT_TRUE(heard.empty());
}

TEST_F(Matches, AResultIsPaidOnceAndOnlyWhenItIsPossible) {
    EXPECT_NE(Pay(OfflineResultRequest()), 0);
    FindMatch();
    const auto before = Hero().Gold;
    EXPECT_NE(Pay(Report(30, 0)), 0);  // before the start
    Pass(100);
    // Each lie changes one field of a report that would otherwise be paid, so a refusal can come
    // from that field alone. 31 own kills are more than the 30 of his team.
    auto lie = Report(30, 10);
    lie.resultUser->K = 31;
    EXPECT_NE(Pay(lie), 0);
    lie = Report(30, 10);
    lie.resultUser->MP = -5;
    EXPECT_NE(Pay(lie), 0);
    lie = Report(30, 10);
    lie.resultUser->N = "Somebody";
    EXPECT_NE(Pay(lie), 0);
    // A team wins with 30 kills, so 31 cannot be reached.
    EXPECT_NE(Pay(Report(31, 10)), 0);
    EXPECT_NE(Pay(Report(20, 10)), 0);  // nobody has won, and there is time left
    EXPECT_EQ(Hero().Gold, before);

    // 32767 is the most that a signed 16-bit number holds. A hero who already has that many must
    // be told of a gain of 0, or his client would count past it.
    server.Change(session, [](Visit& visit) { visit.PlayedCharacter().SkillPoints = 32767; });
    // The id is taken before Own adds a second stack of the same kind, so it names the stack that
    // he brought into the match.
    const auto carried = ItemId(106);
    Own(106, 5);
    const auto bought = Hero().Items.back().Id;
    auto report = Report(30, 10);
    report.resultUser->ItemLst = {Share(RemainingStackRecord{.Player_Item_Id = carried, .Unit = 3})};
    const auto reply = Ask<OfflineResultReply>(NetworkKey::OfflineResult, report);
    EXPECT_EQ(reply.EC, 0);
    EXPECT_GT(reply.EXP, 0);
    EXPECT_EQ(Hero().SkillPoints + reply.SP, 32767) << "clients know no more";
    EXPECT_GE(Hero().Gold, before + reply.G);
    // The newest entry of the money log must name the same sum as the reply.
    auto why = server.database.Ask("SELECT why FROM money ORDER BY id DESC");
    ASSERT_TRUE(why.Next());
    EXPECT_NE(why.Text(0).find(" points: " + std::to_string(reply.G) + " gold of "), std::string::npos);
    EXPECT_EQ(Hero().Stars, reply.LS);
    EXPECT_EQ(Hero().Items[0].Durability, 98);
    EXPECT_EQ(Hero().FindItem(carried)->Units, 3);
    EXPECT_EQ(Hero().FindItem(bought)->Units, 5) << "what he has got since stays";

    const auto gold = Hero().Gold;
    // The repeated report is refused as claimed, yet the answer still carries the first sum, so a
    // client that missed it can show it. His gold stays as it was.
    const auto askAgain = [&] {  // he has not heard of it
        const auto again = Ask<OfflineResultReply>(NetworkKey::OfflineResult, report);
        EXPECT_EQ(again.EC, static_cast<int>(Reason::Claimed));
        EXPECT_EQ(again.G, reply.G);
        EXPECT_EQ(again.Gold, gold);
        EXPECT_EQ(Hero().Gold, gold);
    };
    askAgain();
    // A new match must not make the old report payable again, nor may the old report use up the
    // pay of the new match.
    FindMatch();
    Pass(100);
    askAgain();
    EXPECT_EQ(Pay(Report(30, 10)), 0) << "the next match is still to be paid";
}

// A failed write must leave the match unpaid but payable: CannotDoNow and unchanged gold first,
// then one payment, then Claimed.
TEST_F(Matches, AMatchIsPaidOnceTheServerCanWriteAgain) {
    FindMatch();
    Pass(100);
    const auto report = Report(30, 10);
    const auto gold = Hero().Gold;
    server.database.Run(
        "CREATE TRIGGER full BEFORE UPDATE ON accounts BEGIN SELECT RAISE(ABORT, 'the disk is full'); END");
    EXPECT_EQ(Pay(report), static_cast<int>(Reason::CannotDoNow)) << "the report is not wrong";
    EXPECT_FALSE(TakeLoggedErrors().empty());
    EXPECT_EQ(Hero().Gold, gold);
    server.database.Run("DROP TRIGGER full");
    EXPECT_EQ(Pay(report), 0);
    EXPECT_EQ(Pay(report), static_cast<int>(Reason::Claimed));
}

TEST_F(Matches, WhoDeclinesToComeBackToAMatchThatIsOverIsPaid) {
    // After 100 seconds the match still runs, so leaving succeeds and forfeits the pay. After 1000
    // it is over: leaving finds no room, and 20 to 10 is paid although nobody reached 30.
    for (const auto& [seconds, isPaid] : {std::pair{100, false}, {1000, true}}) {
        FindMatch();
        const auto report = Report(20, 10);
        Pass(seconds);
        const LeaveRoomRequest no{LeaveRoomRequest::LeaveRoomType_PlayerLeave};
        EXPECT_EQ(Ask(NetworkKey::LeaveRoom, no).EC == Reason::NoRoom, isPaid) << "he has to sign in anew";
        EXPECT_EQ(Pay(report) == 0, isPaid) << seconds;
    }
}

TEST_F(Matches, AMatchIsPaidHoweverLateItsPlayerComesBack) {
    FindMatch();
    const auto report = Report(20, 10);
    Pass(3 * 86400);
    SignIn("Hero1");
    EXPECT_EQ(Pay(report), 0);
}

TEST_F(Matches, WhoLosesHisConnectionAtTheEndKeepsWhatHeHasNotUsed) {
    constexpr int kit = 106;
    const auto carried = ItemId(kit);  // five of them
    Own(kit, 5);
    FindMatch();
    Pass(400);
    SignIn("Hero1");
    auto report = Report(10, 30);  // the cards of a defeat hold no kits
    report.resultUser->ItemLst = {Share(RemainingStackRecord{.Player_Item_Id = carried, .Unit = 3})};
    EXPECT_EQ(Pay(report), 0);
    int left = 0;
    // Kits may lie in several stacks, so all of them are added up: 3 left of the reported stack
    // and 5 of the one that the report does not mention make 8.
    for (const auto& item : Hero().Items) left += item.Kind == kit ? item.Units : 0;
    EXPECT_EQ(left, 8);
}

TEST_F(Matches, TheScoreSaysWhoHasWonWhateverAPlayerClaims) {
    const auto winsAfter = [this](int own, int other) {
        FindMatch();
        Pass(200);
        auto report = Report(own, other);
        report.MW = report.ML = Hero().Name;
        EXPECT_EQ(Pay(report), 0);
        return server.scores.ScoreOf(Hero().Id, RankingPeriod::DAILY, RankCategory::WINNER, now);
    };
    // The score adds up over the day, so the defeat comes first. It has to leave 0, and the
    // victory after it brings the 1.
    EXPECT_EQ(winsAfter(10, 30), 0);
    EXPECT_EQ(winsAfter(30, 10), 1);
}

TEST_F(Matches, WhoeverLeavesHasWornHisEquipmentAndUsedWhatHeUsed) {
    constexpr int medicine = 106, weapon = 1;
    const int units = Hero().FindItem(ItemId(medicine))->Units;
    FindMatch();
    Pass(30);
    LeaveRoomRequest leave{LeaveRoomRequest::LeaveRoomType_PlayerLeave};
    // A refused request must leave him in the match, or the valid one below would not succeed.
    for (const auto& [kind, count] :
         std::vector<std::pair<int, int>>{{medicine, -5}, {medicine, 11}, {weapon, 1}}) {
        leave.U = {{kind, count}};
        EXPECT_NE(Ask(NetworkKey::LeaveRoom, leave).EC, 0) << count << " of " << kind;
    }
    leave.U = {{medicine, 2}};
    EXPECT_EQ(Ask(NetworkKey::LeaveRoom, leave).EC, 0);
    EXPECT_EQ(Hero().FindItem(ItemId(medicine))->Units, units - 2);
    EXPECT_EQ(Hero().Items[0].Durability, 98);
    Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{LeaveRoomRequest::LeaveRoomType_PlayerLeave});
    EXPECT_EQ(Hero().Items[0].Durability, 98) << "there was no match";
}

// Two matches left early bring a penance. The time then passed is exactly what remains until its
// end, so searching has to be allowed from that very moment.
TEST_F(Matches, WhoeverLeavesOftenMustWait) {
    for (int i = 0; i < 2; ++i) {
        FindMatch();
        Pass(30);
        Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{LeaveRoomRequest::LeaveRoomType_PlayerLeave});
    }
    EXPECT_EQ(Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"}).EC, -1);
    const auto end = DateTime::Parse(Ask<PenanceReply>(NetworkKey::Penance).TPA);
    ASSERT_TRUE(end);
    Pass((*end - now).TotalSeconds());
    EXPECT_EQ(Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"}).EC, 0);
}

TEST_F(Matches, APlayerComesBackIntoHisMatch) {
    const auto room = FindMatch();
    Pass(60);
    const auto spawn = Ask<SpawnInfoReply>(NetworkKey::SpawnInfo);
    EXPECT_EQ(spawn.TId, room.TId);
    EXPECT_EQ(spawn.SP.size(), 3u);
    EXPECT_GT(spawn.HP, 0);
    EXPECT_NE(Ask(NetworkKey::EnterRoom, EnterRoomRequest{room.TId + 1}).EC, 0);
    EXPECT_EQ(Ask(NetworkKey::EnterRoom, EnterRoomRequest{room.TId}).EC, 0);
    EXPECT_EQ(FromJson<RoomRecord>(heard.at(0).text).S, RoomState::Playing);
}

TEST_F(Matches, WhoSignsInPlaysTheHeroOfHisMatchOrElseTheOneWhomHeNamesOrPlayedLast) {
    const CreateCharacterRequest second{.CID = 2, .N = "Hero2", .AID = FirstLookOf(2, 0)};
    EXPECT_EQ(Ask<CreateCharacterReply>(NetworkKey::CreateCharacter, second).EC, 0);
    const auto known = server.accounts.SignUpGuest("Hero1", "Hero1");
    const auto playedAs = [&](const std::string& named) {
        const LoginRequest request{.Un = known.user, .Pw = known.password, .N = named};
        const auto hero = Ask<LoginReply>(NetworkKey::Login, request).P.at(0)->N;
        EXPECT_EQ(Player().CurrentCharacter, hero);
        return hero;
    };
    // The order matters, since each login decides who was played last. An empty name then means
    // Hero2, and during Hero2's match even a request for Hero1 is answered with Hero2.
    EXPECT_EQ(playedAs("Hero1"), "Hero1");
    EXPECT_EQ(playedAs("Hero2"), "Hero2");
    EXPECT_EQ(playedAs(""), "Hero2");
    FindMatch();
    EXPECT_EQ(playedAs(""), "Hero2");
    EXPECT_EQ(playedAs("Hero1"), "Hero2");
}

}  // namespace
