/*
 * Checks how the session matches replies to requests, repeats unanswered ones and gives up. The
 * server sends each message back unchanged, so the text that is heard tells which request was
 * answered, while keys 500 and 501 leave questions open. Time moves by frames of chosen length,
 * which lets tests reach a deadline without waiting for it; replies that the server withholds are
 * given by hand with Receive.
 */
#include "game/data/account_records.h"
#include "game/data/character_records.h"
#include "game/data/inventory_records.h"
#include "game/data/reward_records.h"
#include "game/net/ask_server.h"
#include "tests/game/net/session_test.h"

COMPONENT(ReplyListener)

// Sends each request back as its reply. Key 500 gets none, key 501 only at the second attempt.
class RequestsTest : public SessionTest {
protected:
    using Counter = std::shared_ptr<std::atomic<int>>;

    explicit RequestsTest(Counter counter = std::make_shared<std::atomic<int>>())
        : SessionTest([counter](SessionServer::Stream& stream, const MessageFrame& message) {
              // Counts messages of all keys, so 501 is left unanswered just when it is the first
              // message of the test. A test that wants this has to send it before any other.
              const auto count = ++*counter;
              if (message.key == 500 || (message.key == 501 && count == 1)) return;
              SessionServer::Send(stream, message);
          }),
          received(*counter),
          counter_(std::move(counter)) {}

    const std::atomic<int>& received;

private:
    const Counter counter_;  // the server may still count when the test is over
};

TEST_F(RequestsTest, BringsTheReplyToWhoeverAsked) {
    Connect();
    // Waits at another key and must hear nothing of 502. The name with an accent and quotes shows
    // that the text survives the way there and back.
    session->AddResponseHandler(500, hear);
    session->SendDataToServer(502, SelectCharacterRequest{.N = "Tạ \"Lan\""}, hear, 5, 1);
    RunUntilHeard(1);
    EXPECT_EQ(listener->heard, Heard{R"(502: 0 {"N":"Tạ \"Lan\""})"});
}

TEST_F(RequestsTest, ATaskWaitsForTheReply) {
    Connect();
    const auto asking = AskServer(NetworkKey::ReadMail, {.MId = 3});
    RunUntil([&] { return !asking.IsRunning(); });
    EXPECT_TRUE(asking.Result());

    // The server keeps silent for 500, so the reply comes by hand, and one frame lets the task go
    // on with it.
    const auto askingWithoutRecord = AskServer(MessageKey<void, ServerTimeReply>{500});
    Receive(500, R"({"T":"now"})");
    RunFrames(1);
    ASSERT_TRUE(askingWithoutRecord.Result());
    EXPECT_EQ(askingWithoutRecord.Result()->T, "now");
}

TEST_F(RequestsTest, AReplyAnswersOneRequest) {
    Connect();
    session->SendDataToServer(502, SelectCharacterRequest{.N = "A"}, hear, 5, 1);
    session->SendDataToServer(502, SelectCharacterRequest{.N = "B"}, hear, 5, 1);
    RunUntilHeard(2);
    Receive(502, "{}");  // nobody waits any more
    EXPECT_EQ(listener->heard, (Heard{R"(502: 0 {"N":"A"})", R"(502: 0 {"N":"B"})"}));
}

TEST_F(RequestsTest, AHandlerThatFailsKeepsTheReplyFromNobody) {
    // Added first, so that its exception comes before the other handler's turn.
    session->AddResponseHandler(502, {listener, [] { throw std::runtime_error("failed"); }});
    session->AddResponseHandler(502, hear);
    Receive(502, "{}");
    EXPECT_EQ(listener->heard, Heard{"502: 0 {}"});
    EXPECT_EQ(TakeLoggedErrors(), "listener (ReplyListener): failed\n");
}

TEST_F(RequestsTest, WhatIsKnownComesWithinTheCall) {
    Connect();
    const auto item = Share<ItemRecord>();
    item->SIID = 5;
    item->PIID = 9;
    session->RequestItemDetail(item, hear);
    EXPECT_EQ(listener->heard, Heard());
    Receive(NetworkKey::ItemDetail, R"({"Ide":{"SIID":5,"PIID":9}})");
    listener->heard.clear();
    // The same item was just answered, so the handler is called at once from the stored record. No
    // frame runs here, which means that a reply from the server could not be what is heard.
    session->RequestItemDetail(
        item,
        {listener, [this] {
             listener->heard.push_back("item " + std::to_string(session->ItemDetailRespondData->Ide->PIID));
         }});
    EXPECT_EQ(listener->heard, Heard{"item 9"});
}

TEST_F(RequestsTest, WhoeverHearsThatNoReplyCameMayEndTheConnection) {
    Connect();
    // This handler ends the connection while the session is still dealing with overdue requests.
    // The second request then ends too, once, with -200 for the lost line and not with -100 for a
    // missing reply.
    session->SendDataToServer(500, nullptr, {listener, [this] { session->Disconnect(); }}, 1, 1);
    session->SendDataToServer(500, nullptr, hear, 1, 1);
    RunFrames(20, 0.125f);
    RunUntilHeard(1);
    EXPECT_EQ(TakeLoggedErrors(), "");
    EXPECT_EQ(listener->heard, Heard{"500: -200 ErrorCode_ServerNotRespond"});
}

TEST_F(RequestsTest, AsksAgainAndGivesUp) {
    Connect();
    session->SendDataToServer(501, SelectCharacterRequest{.N = "A"}, hear, 5, 2);
    session->SendDataToServer(500, SelectCharacterRequest{.N = "B"}, hear, 5, 3);
    // Both first attempts are out, 501 and 500, and neither is answered.
    RunUntil([this] { return received == 2; });
    EXPECT_EQ(listener->heard, Heard());
    // 40 frames of an eighth of a second make 5 seconds, the limit for one attempt, so both are
    // sent again and 501 gets its reply.
    RunFrames(40, 0.125f);
    RunUntilHeard(1);
    EXPECT_EQ(listener->heard, Heard{R"(501: 0 {"N":"A"})"});
    RunUntil([this] { return received == 4; });
    // With the 40 before these are 119 frames or 14.875 seconds, just short of three attempts of 5
    // seconds. The next 21 pass that limit and leave room for the session's check at every 20th
    // frame.
    RunFrames(79, 0.125f);
    EXPECT_EQ(listener->heard.size(), 1u);
    RunFrames(21, 0.125f);
    EXPECT_EQ(listener->heard.back(), "500: -100 ErrorCode_ServerNotRespond");
    // Two attempts for 501 and three for 500 make five messages.
    RunUntil([this] { return received == 5; });
}

TEST_F(RequestsTest, WaitsLongerOnALineThatHasProvedSlow) {
    Connect();
    session->SendDataToServer(502, SelectCharacterRequest{.N = "A"}, hear, 8, 1);
    // Lets the reply seem to take 6 seconds, which is within the 8 allowed here but longer than
    // the 5 of the next request.
    Time::Skip(6);
    RunUntilHeard(1);
    session->SendDataToServer(500, nullptr, hear, 5, 1);
    RunFrames(80, 0.125f);
    EXPECT_EQ(listener->heard.size(), 1u) << "10 seconds are not much here";
    RunFrames(30, 0.125f);  // the session looks in every 20th
    EXPECT_EQ(listener->heard.back(), "500: -100 ErrorCode_ServerNotRespond");
}

TEST_F(RequestsTest, ALateReplyIsNotTakenForThatToAnotherQuestion) {
    Connect();
    const auto ask = [this](const char* name) {
        session->SendDataToServer(500, SelectCharacterRequest{.N = name}, hear, 5, 1);
    };
    const auto answer = [this](const char* name) { Receive(500, ToJson(SelectCharacterRequest{.N = name})); };
    // After 7.5 seconds A has been given up, but its reply may still come. The session has to
    // remember this, or B would be told what was meant for A.
    ask("A");
    RunFrames(60, 0.125f);
    EXPECT_EQ(std::exchange(listener->heard, {}), Heard{"500: -100 ErrorCode_ServerNotRespond"});
    ask("B");
    answer("A");
    EXPECT_EQ(listener->heard, Heard());
    answer("B");
    EXPECT_EQ(std::exchange(listener->heard, {}), Heard{R"(500: 0 {"N":"B"})"});

    ask("A");
    // Takes the listener from the first A, though its question is already out. Three replies
    // therefore meet two who wait: the first serves the second A, the next one is dropped, and B
    // gets its own.
    session->RemoveResponseHandler(500, hear);
    ask("A");  // to whom the first reply says as much as the second
    ask("B");
    for (const auto* name : {"A", "A", "B"}) answer(name);
    EXPECT_EQ(listener->heard, (Heard{R"(500: 0 {"N":"A"})", R"(500: 0 {"N":"B"})"}));
}
