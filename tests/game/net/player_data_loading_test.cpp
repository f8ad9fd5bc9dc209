/*
 * Checks how LoadPlayerData asks for one record after another and reports the end to its handler a
 * single time. A Script stands behind the server: it answers by key and notes each question, so a
 * test can compare both what was heard and the exact order of what was asked. The fixture starts
 * with star points and storage already known, and tests take these away to see the additional
 * requests.
 */
#include "game/data/remote_config_manager.h"
#include "tests/game/net/session_test.h"

namespace {

// What the server answers for a key, else with an empty record, and what it was asked.
struct Script {
    // Guards both fields below, which the server's side uses while the test sets replies or reads
    // the questions.
    std::mutex mutex;
    std::map<int, std::string> replies;
    std::string asked;

    std::string Answer(const MessageFrame& message) {
        const std::lock_guard lock(mutex);
        asked += std::to_string(message.key) + message.text + " ";
        const auto reply = replies.find(message.key);
        return reply == replies.end() ? "{}" : reply->second;
    }
};

}  // namespace

class PlayerDataLoadingTest : public SessionTest {
protected:
    // The base class is built before script exists, so the shared script comes in as a parameter.
    // The lambda holds its own copy of the pointer, and moving the parameter into the member
    // afterwards does not empty that copy.
    explicit PlayerDataLoadingTest(std::shared_ptr<Script> given = std::make_shared<Script>())
        : SessionTest([given](SessionServer::Stream& stream, const MessageFrame& message) {
              SessionServer::Send(stream, {message.key, given->Answer(message)});
          }),
          script(std::move(given)) {
        // Known points and a storage, even an empty one, spare the requests 33 and 20.
        player->VarnokStarPoint = 0;
        session->SharedItems = Share<std::vector<Shared<ItemRecord>>>();
    }

    void Reply(int key, const std::string& text) const {
        const std::lock_guard lock(script->mutex);
        script->replies[key] = text;
    }

    /// What the handler hears, and what the server was asked.
    std::pair<Heard, std::string> Load() {
        listener->heard.clear();
        session->LoadPlayerData(hear);
        RunUntilHeard(1);
        // Goes on for some frames after the end was heard, so that a second call of the handler or
        // a late request would show up in the result.
        RunFrames(20, 0);
        const std::lock_guard lock(script->mutex);
        return {listener->heard, std::exchange(script->asked, {})};
    }

    const std::shared_ptr<Script> script;  // the server may still read it when the test is over
};

TEST_F(PlayerDataLoadingTest, EndsOnceWithEverything) {
    Connect();
    RemoteConfigManager::Config->EFR = false;
    EXPECT_EQ(Load(), std::pair(Heard{"0: 0 "}, std::string("11 47 71 35 42 ")));

    // Each change adds requests: points of -1 bring 33 and the missing storage 20, while EFR and
    // the previous rank bring 74, 75 and 76.
    RemoteConfigManager::Config->EFR = true;
    player->VarnokStarPoint = -1;
    session->SharedItems = nullptr;
    Reply(75, R"({"lstPreviousRank":[{"rank":1}]})");
    EXPECT_EQ(Load(), std::pair(Heard{"0: 0 "}, std::string("11 47 71 74 75 33 35 42 20 76 ")));
}

TEST_F(PlayerDataLoadingTest, BringsTheServersOrderInLineTabByTab) {
    Connect();
    RemoteConfigManager::Config->EFR = false;
    Reply(11, R"({"Items":[{"PIID":3,"IT":2,"SEQ":5},{"PIID":1,"IT":2,"SEQ":2},{"PIID":2,"IT":2,"SEQ":9},
                               {"PIID":7,"IT":10,"SEQ":4}]})");
    // S holds places and not PIIDs, as the lone item 7 gives "1". By SEQ 2, 5, 9 the weapons stand
    // as 1, 3, 2, so the PIIDs 1, 2, 3 have the places 1, 3, 2. The gaps in SEQ are what calls for
    // a new order.
    const std::string orders = R"(13{"IT":2,"S":"1,3,2"} 13{"IT":10,"S":"1"} )";
    const auto [heard, asked] = Load();
    EXPECT_EQ(heard, Heard{"0: 0 "});
    EXPECT_TRUE(asked.ends_with(orders)) << asked;

    Reply(13, R"({"EC":4})");
    EXPECT_EQ(Load().first, Heard{"0: -1 "});
    EXPECT_NE(TakeLoggedErrors(), "");
}

TEST_F(PlayerDataLoadingTest, EndsWithTheFirstFailure) {
    NetworkManager::PlayerData = nullptr;
    session->LoadPlayerData(hear);
    // Without a player nothing is asked, and the handler is called before LoadPlayerData returns,
    // so no connection or frame is needed.
    EXPECT_EQ(std::exchange(listener->heard, {}), Heard{"0: -100 Player data null"});
    NetworkManager::PlayerData = player;
    Connect();
    Reply(47, R"({"EC":4})");
    Reply(42, R"({"EC":4})");
    // Both 47 and 42 are refused, but 47 is asked earlier and is the one reported.
    EXPECT_EQ(Load().first, Heard{"47: -1 "});
    EXPECT_NE(TakeLoggedErrors(), "");
}
