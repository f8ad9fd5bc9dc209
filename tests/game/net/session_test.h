#pragma once

#include "game/common/cipher_utility.h"
#include "game/core/save_load_data.h"
#include "game/net/network_manager.h"
#include "game/startup/firebase_manager.h"
#include "tests/game/net/session_server.h"
#include "tests/world_test.h"

/// Notes what reply handlers hear: "12: 0 text".
class ReplyListener : public Component {
public:
    void Hear(int key, int resultCode, const std::string& text) {
        heard.push_back(std::to_string(key) + ": " + std::to_string(resultCode) + " " + text);
    }
    void HearOnce(int key, int resultCode, const std::string& text) {
        NetworkManager::Instance->RemoveResponseHandler(key, {this, &ReplyListener::HearOnce});
        Hear(key, resultCode, text);
    }
    std::vector<std::string> heard;
};

/// A session and a real server on this machine.
class SessionTest : public WorldTest {
protected:
    using Heard = std::vector<std::string>;

    explicit SessionTest(SessionServer::Rule rule) : server(std::move(rule)) {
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
        EXPECT_EQ(std::exchange(listener->heard, {}), Heard{"1: 0 "});
    }

    /// Lets the network do its work, which takes no game time.
    void RunUntil(const std::function<bool()>& isDone) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!isDone()) {
            ASSERT_LT(std::chrono::steady_clock::now(), end);
            RunFrames(1, 0);
        }
    }
    void RunUntilHeard(std::size_t count) {
        RunUntil([&] { return listener->heard.size() >= count; });
    }

    SessionServer server;
    Ref<NetworkManager> session = Object::Create("session")->Add<NetworkManager>();
    Ref<ReplyListener> listener = Object::Create("listener")->Add<ReplyListener>();
    const NetworkMessageHandler hear{listener, &ReplyListener::Hear};
    const NetworkMessageHandler hearOnce{listener, &ReplyListener::HearOnce};
};
