/*
 * Plays the server to a session: numbered messages with JSON bodies go in through Receive or
 * ReceiveRefusal, and the tests read what the session then holds. The fixture's constructor
 * delivers the room first, so the tests start with Lan, the local player, and Bot in
 * PlayersInRoom. Later messages change these records in place, add to them or empty the map, and
 * the order in which they come matters. Handlers registered with the session write into a list of
 * strings, which shows what was passed on to them.
 */
#include "game/core/game_event_hub.h"
#include "game/data/game_data.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/room_records.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/gameplay_controller.h"
#include "tests/game/net/player_test.h"

// Has a method for each of two handler shapes: one takes the record alone, the other the result
// code as well. Both write into the same list, so its order is the order of the calls.
class Fighter : public Component {
public:
    void OnFall(const PlayerFellNews& fall) { heard.push_back(fall.N); }
    // The reply may be null, when no record could be made from the message, and is then written as
    // "none".
    void OnReload(int result, const Shared<ReloadWeaponReply>& reply) {
        heard.push_back(std::to_string(result) + ": " + (reply ? std::to_string(reply->I) : "none"));
    }
    std::vector<std::string> heard;
};

COMPONENT(Fighter)

class RoomMessagesTest : public PlayerTest {
protected:
    // Item 5 gets its entry before the message is received, because the players in the room carry
    // the weapon "5|0". The test that brings in "6|0" adds entry 6 first in the same way.
    RoomMessagesTest() {
        GameData::ItemIconDatas[5] = Share<ItemIconData>();
        Receive(151, room);
    }

    // The name Bot occurs twice, in team 2 and then in team 1, to show what becomes of a
    // duplicate: the first entry stays, so his TI is 2 and BotCount is 1.
    const std::string room = R"({"TId":77,"H":"Lan","S":1,"M":"TEAM_DEATH","TM":300,"SC":"1-2","P":[
        {"N":"Lan","TI":1,"WE":"5|0"},{"N":"Bot","SX":2,"TI":2,"WE":"5|0"},{"N":"Bot","TI":1,"WE":"5|0"}]})";
};

TEST_F(RoomMessagesTest, KeepsACopyOfTheRoom) {
    // The map holds the very object that is the local player, not a second record of him. That is
    // why later checks can read changes straight from player.
    EXPECT_EQ(session->PlayersInRoom.at("Lan"), player);
    EXPECT_TRUE(player->IsHost);
    EXPECT_EQ(session->PlayersInRoom.at("Bot")->TI, 2);
    EXPECT_EQ(session->BotCount, 1);
    EXPECT_EQ(session->CurrentRoomState, RoomState::Waiting);
    EXPECT_EQ(session->MatchId, 77);
    EXPECT_EQ(NetworkManager::StartScoreText, "1-2");

    Receive(155, R"({"N":"Lan","TI":2})");
    EXPECT_EQ(player->TI, 2);
    Receive(156, R"({"N":"Bot","SR":true})");
    EXPECT_TRUE(session->PlayersInRoom.at("Bot")->SR);
    Receive(111, R"({"P":{"N":"Bot","TI":2,"lstRankPrevious":[{"rank":2}]}})");
    EXPECT_EQ(session->PlayersInRoom.at("Bot")->HighestLastRank->rank, 2);
    // A new host means two changes: Lan loses the flag and Bot gets it.
    Receive(186, R"({"H":"Bot"})");
    EXPECT_FALSE(player->IsHost);
    EXPECT_TRUE(session->PlayersInRoom.at("Bot")->IsHost);

    // The start score depends on the mode: with 300 configured here, CONTENTION_PRACTICE starts at
    // "300-300", while OCCUPY starts at "0-0" whatever this value is.
    RemoteConfigManager::Config->THCZTW = 300;
    for (const auto& [mode, score] :
         OrderedMap<std::string, std::string>{{"CONTENTION_PRACTICE", "300-300"}, {"OCCUPY", "0-0"}}) {
        Receive(185, R"({"GID":")" + mode + R"("})");
        EXPECT_EQ(NetworkManager::StartScoreText, score);
    }
}

TEST_F(RoomMessagesTest, WhoLeavesAMatchStaysInItsScores) {
    session->AddResponseHandler(173, hear);
    player->TI = 1;
    // An object with a GameplayController makes this a running match. While it exists, a player
    // who leaves keeps his place in the map.
    const auto match = Object::Create("match");
    match->Add<GameplayController>();
    Receive(173, R"({"N":"Bot","H":"Lan"})");
    EXPECT_TRUE(session->PlayersInRoom.contains("Bot"));
    // The new weapon needs an entry of its own before the message that names it; it borrows that
    // of item 5.
    GameData::ItemIconDatas[6] = GameData::ItemIconDatas[5];
    Receive(152, R"({"N":"Bot","TI":2,"WE":"6|0"})");
    EXPECT_EQ(session->PlayersInRoom.at("Bot")->WE.at(0)->SIID, 6) << "he comes back with another weapon";
    // A frame is run so that the match is gone before the second leave message, which then does
    // remove Bot.
    match->Destroy();
    RunFrames(1);
    Receive(173, R"({"N":"Bot","H":"Lan"})");
    EXPECT_FALSE(session->PlayersInRoom.contains("Bot"));
    // The handler hears of both departures alike and still gets the name, also when the record is
    // taken out of the map.
    EXPECT_EQ(listener->heard, Heard({"173: 0 Bot", "173: 0 Bot"}));
}

TEST_F(RoomMessagesTest, ARunningMatchOrALostRoomEmptiesTheCopy) {
    // The refusal with code 50 still carries a match id. The session takes over 78 in place of 77,
    // but clears the players and the room state.
    ReceiveRefusal(151, R"({"EC":50,"TId":78})");
    EXPECT_EQ(session->MatchId, 78);
    EXPECT_TRUE(session->PlayersInRoom.empty());
    EXPECT_EQ(session->CurrentRoomState, RoomState::None);
    // Text that cannot be parsed is logged and dropped whole, so the id from the refusal stays as
    // it was.
    Receive(151, "[garbage");
    EXPECT_NE(TakeLoggedErrors().find("message 151 was dropped"), std::string::npos);
    EXPECT_EQ(session->MatchId, 78);
}

TEST_F(RoomMessagesTest, PlacesPlayersAndTimesTheMatch) {
    session->AddResponseHandler(164, hear);
    // The text holds x/y/z and, after the ampersand, the turn about the vertical axis:
    // "10/2/5&180" becomes position (10, 2, 5) and rotation (0, 180, 0).
    Receive(164, R"({"N":"10/2/5&180"})");
    const auto& spawn = *session->SpawnPositions.at("Lan");
    EXPECT_EQ(spawn.Position, Vec3(10, 2, 5));
    EXPECT_EQ(spawn.Rotation, Vec3(0, 180, 0));
    EXPECT_EQ(listener->heard, Heard{"164: 0 Lan"});

    // The duration can come before the match starts, and the room goes on waiting.
    Receive(154, R"({"TimeMatch":200})");
    EXPECT_EQ(session->MatchDurationSeconds, 200);
    EXPECT_EQ(session->CurrentRoomState, RoomState::Waiting);
    // The duration of 200 is already known, so the TM of 100 does not replace it. The negative id
    // is taken as it is.
    Receive(120, R"({"TS":"2026-05-01 10:00:00","TM":100,"TId":-3})");
    EXPECT_EQ(session->MatchDurationSeconds, 200);
    EXPECT_EQ(session->MatchStartTime, DateTime(2026, 5, 1, 10));
    EXPECT_EQ(session->MatchId, -3);
    // A second start message a year later leaves the start time alone: the first one counts.
    Receive(120, R"({"TS":"2027-05-01 10:00:00","TM":900})");
    EXPECT_EQ(session->MatchStartTime, DateTime(2026, 5, 1, 10));
}

TEST_F(RoomMessagesTest, KnowsHowTheMatchEndedForThePlayer) {
    // The winner is a team number, with 0 for a draw, and the local player is in team 1 from the
    // room message. The two names go into MW and ML.
    struct Case {
        int winner;
        std::string best, bestOfOthers;
        GameOverResult result;
    };
    // MW makes a win into Win_MVP when it names Lan. ML does the like for a defeat or a draw,
    // giving Lose_SVP and Draw_SVP; on a win with Lan in both, MVP is what counts.
    const Case cases[] = {
        {1, "", "", GameOverResult::Win},           {2, "", "", GameOverResult::Lose},
        {1, "Lan", "Lan", GameOverResult::Win_MVP}, {2, "", "Lan", GameOverResult::Lose_SVP},
        {0, "", "", GameOverResult::Draw},          {0, "", "Lan", GameOverResult::Draw_SVP},
    };
    for (const auto& [winner, best, bestOfOthers, result] : cases) {
        Receive(157, R"({"W":)" + std::to_string(winner) + R"(,"MW":")" + best + R"(","ML":")" +
                         bestOfOthers +
                         R"(","LP":[{"N":"Bot","MP":120},{"N":"Lan","MP":300},{"N":"Gone","MP":200}]})");
        EXPECT_EQ(session->MatchResultRespondData->GameOverResult, result);
    }
    // The list arrives as Bot 120, Lan 300, Gone 200 and is sorted by MP from high to low, so Lan
    // comes first and Bot last. LocalPlayerScore points to Lan's entry in that list.
    const auto& match = *session->MatchResultRespondData;
    EXPECT_EQ(match.LP.back()->N, "Bot");
    EXPECT_EQ(match.LocalPlayerScore, match.LP.front());
    // The reward comes in a message of its own and is merged into the existing score: EXP becomes
    // 35 while MP keeps its 300. The reference taken above sees it, so the result was not
    // replaced.
    Receive(1010, R"({"EXP":35,"G":1200})");
    EXPECT_EQ(match.LocalPlayerScore->EXP, 35);
    EXPECT_EQ(match.LocalPlayerScore->MP, 300);

    // The request to leave and the result cross on their way. Having asked to leave must not make
    // the session discard the result.
    session->LeaveRoom(LeaveRoomRequest::LeaveRoomType_PlayerLeave, {});  // but it has ended just before
    Receive(157, R"({"W":1,"LP":[{"N":"Lan","G":90}]})");
    ASSERT_TRUE(session->MatchResultRespondData->LocalPlayerScore) << "he does not see what he is paid";
    Receive(104, R"({"EC":0})");
}

TEST_F(RoomMessagesTest, WhoCouldNotSayThatHeLeavesHearsOfHisNextRoom) {
    session->LeaveRoom(LeaveRoomRequest::LeaveRoomType_PlayerLeave,
                       {});  // the connection is still being made
    // The request could not go out, so no answer to it will come. If the session went on ignoring
    // room messages until then, this room would be lost.
    Receive(151, R"({"TId":9,"H":"Lan"})");
    ASSERT_TRUE(session->RoomInfoRespondData);
    EXPECT_EQ(session->RoomInfoRespondData->TId, 9);
}

TEST_F(RoomMessagesTest, AHandlerCanTakeTheRecord) {
    const auto fighter = Object::Create("fighter")->Add<Fighter>();
    // A handler that takes just the record is called for successes: the refusal with code 5 below
    // does not reach it, and the list stays at "Bot".
    const NetworkMessageHandler onFall{fighter, &Fighter::OnFall};
    session->AddResponseHandler(NetworkKey::PlayerFell, onFall);
    Receive(171, R"({"N":"Bot","H":3})");
    ReceiveRefusal(171, R"({"EC":5,"N":"Lan"})");
    EXPECT_EQ(fighter->heard, Heard{"Bot"});
    // The handler is built anew here, so removal goes by the object and method it is bound to and
    // not by the instance that was added.
    session->RemoveResponseHandler(NetworkKey::PlayerFell, {fighter, &Fighter::OnFall});
    Receive(171, R"({"N":"Lan"})");
    EXPECT_EQ(fighter->heard, Heard{"Bot"});

    const NetworkMessageHandler onReload{fighter, &Fighter::OnReload};
    session->AddResponseHandler(NetworkKey::ReloadWeapon, onReload);
    // A handler that also takes the result hears refusals, with the code and the record that came
    // along: "5: 2".
    ReceiveRefusal(NetworkKey::ReloadWeapon, R"({"EC":5,"I":2})");
    // Called directly, as when no answer came. The text "late" is no record, so the method gets a
    // null reply and writes "-100: none".
    onReload(NetworkKey::ReloadWeapon, NetworkManager::ServerNotRespondCode, "late");
    EXPECT_EQ(fighter->heard, Heard({"Bot", "5: 2", "-100: none"}));
}
