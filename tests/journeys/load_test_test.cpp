/*
 * Drives the load test's client spawner against a local server process and checks what it counts
 * and logs. The fixture loads the spawner's scene, takes its shared instance and points its three
 * addresses at that server. The tests then spawn clients, step frames by hand so that game time
 * brings them in, and wait in RunUntilAllReported before they read the counts. The spawner is one
 * object for a whole test, so a second SpawnClients also shows whether the counts start anew.
 */
#include <boost/algorithm/string/erase.hpp>

#include "engine/content/scene.h"
#include "game/devtools/test_login_server.h"
#include "tests/journeys/local_server.h"
#include "tests/temporary_folder.h"
#include "tests/world_test.h"

namespace {

class LoadTest : public WorldTest {
protected:
    LoadTest() {
        Scene::Load("scenes/LoadTest.scene");
        RunFrames(1);
        test = TestLoginServer::Instance;
        const auto address = server.Address();
        test->ipAddressServerTestConfig = "http://" + address;
        test->serverTestRegisterUrl = "ws://" + address + "/login";
        test->serverTestGameUrl = "ws://" + address + "/game";
    }

    // The limit is wall-clock time, since the answers come from another process. A failed
    // ASSERT_LT leaves this method but not the test that called it.
    void RunUntilAllReported() {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (test->successCount + test->failedCount < test->totalClients) {
            ASSERT_LT(std::chrono::steady_clock::now(), end);
            RunFrames(1, 0);  // the servers need no game time
        }
    }

    // Declared before the server, which is built from its path and, as members are destroyed in
    // reverse order, is killed before the folder goes.
    const TemporaryFolder folder;
    const LocalServer server{folder.path};
    Ref<TestLoginServer> test;
};

TEST_F(LoadTest, ClientsComeAtTheirRateAndSignIn) {
    test->SpawnClients(3);
    // Nine frames make 0.9 s, too early for a client; two more make 1.1 s, and the first is there.
    RunFrames(9, 0.1f);
    EXPECT_TRUE(test->clients.empty());
    RunFrames(2, 0.1f);
    ASSERT_FALSE(test->clients.empty());
    EXPECT_EQ(test->clients[0]->object->name, "TestClient (3)");
    RunFrames(2, 0.1f);
    RunUntilAllReported();
    EXPECT_EQ(test->successCount, 3);
    EXPECT_EQ(test->signInSeconds.size(), 3u);

    test->SpawnClients(0);
    RunFrames(20, 0.1f);
    EXPECT_EQ(test->successCount, 0);
}

TEST_F(LoadTest, AFailureIsCountedOnceAndKeepsItsLog) {
    const auto expectFailure = [&](const std::string& reason) {
        test->SpawnClients(1);
        RunFrames(11, 0.1f);
        RunUntilAllReported();
        // More frames after the report, in which the same failure could be counted a second time.
        RunFrames(3, 0.1f);
        EXPECT_EQ(test->failedCount, 1);
        const auto& client = test->clients.at(0);
        EXPECT_TRUE(client->object->name.ends_with("(1) (Failed)"));
        EXPECT_NE(client->totalLog.find(reason), std::string::npos) << client->totalLog;
    };
    // Keeps the good address, so that the second case breaks nothing but the configuration
    // address.
    const auto game = std::exchange(test->serverTestGameUrl, "ws://127.0.0.1:1/game");
    expectFailure("Connect_to_server_failed_5");
    test->serverTestGameUrl = game;
    test->ipAddressServerTestConfig += "/nowhere";
    expectFailure("Get Security Key Failed: -1 - message: ");
}

TEST_F(LoadTest, TheLogHidesPasswords) {
    test->serverTestGameUrl = test->serverTestRegisterUrl;  // which lets nobody in
    test->SpawnClients(1);
    RunFrames(11, 0.1f);
    RunUntilAllReported();
    std::string log = test->clients.at(0)->totalLog;
    for (const std::string hidden : {R"("Pw":"***")", R"("Ss":"***")"}) {
        EXPECT_NE(log.find(hidden), std::string::npos);
        // With the masked forms erased from this copy, a key that is still found must stand before
        // an unmasked value.
        boost::erase_all(log, hidden);
    }
    EXPECT_EQ(log.find(R"("Pw":)"), std::string::npos);
    EXPECT_EQ(log.find(R"("Ss":)"), std::string::npos);
}

}  // namespace
