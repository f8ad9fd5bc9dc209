/*
 * Joins a session to a local web socket server whose answers are given by a rule from the test.
 * The constructor sets the key and the addresses before Connect may be called. After that the
 * tests wait for replies by running frames until the listener has heard enough.
 */
#pragma once

#include "game/common/cipher_utility.h"
#include "game/core/firebase_manager.h"
#include "tests/game/net/player_test.h"
#include "tests/game/net/session_server.h"

/// A session and a real server on this machine.
class SessionTest : public PlayerTest {
protected:
    explicit SessionTest(SessionServer::Rule rule) : server(std::move(rule)) {
        // The three parts joined must equal SessionServer::sessionKey, or neither side could read
        // the other's messages.
        CipherUtility::SetSessionKey("first ", "second ", "third");
        FirebaseManager::Config = {
            .WebsocketType = "ws://",
            .ServerDomain2 = R"({"login": ")" + server.Host() + R"(", "game": ")" + server.Host() + R"("})"};
        NetworkManager::UpdateServerDomain();
        session->SetServerUris("login", "game");
    }
    ~SessionTest() override {
        session->Disconnect();  // or the server waits for more
        FirebaseManager::Config = {};
    }

    void Connect() {
        session->ConnectGameServer({listener, &ReplyListener::Hear});
        RunUntilHeard(1);
        // Takes the reply out of the list, so that later counts in RunUntilHeard start from zero.
        EXPECT_EQ(std::exchange(listener->heard, {}), Heard{"1: 0 "});
    }

    /// Lets the network do its work, which takes no game time.
    void RunUntil(const std::function<bool()>& isDone) {
        // The limit is real time, 20 seconds, since the frames below advance the game clock by
        // nothing.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!isDone()) {
            // A failed assertion returns from this method alone; the calling test goes on.
            ASSERT_LT(std::chrono::steady_clock::now(), end);
            RunFrames(1, 0);
        }
    }
    void RunUntilHeard(std::size_t count) {
        RunUntil([&] { return listener->heard.size() >= count; });
    }

    SessionServer server;
};
