#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "game/common/cipher_utility.h"
#include "server/game_server.h"
#include "server/handshakes.h"
#include "server/listener.h"
#include "server/tables.h"
#include "server/web_site.h"

/// A server on a thread of its own, with accounts that last as long as the folder.
class RunningServer {
public:
    explicit RunningServer(const std::string& folder)
        : server((LoadTables(), folder)),
          site(folder, listener.Address(), deployment, handshakes, server.accounts),
          thread_([this] { listener.Serve(site, server, handshakes); }) {}
    ~RunningServer() {
        listener.Stop();
        thread_.join();
    }

    Deployment deployment{.Keys = {{"remoteConfigEncryptKey", "config"}, {"skillDataEncryptKey", "skills"}}};
    Listener listener{"127.0.0.1", 0};
    Handshakes handshakes;
    GameServer server;
    WebSite site;

private:
    std::thread thread_;
};

/// A folder that is gone after the test.
class TestFolder {
public:
    TestFolder()
        : path(std::filesystem::temp_directory_path() / ("server_" + CipherUtility::RandomString(8))) {
        std::filesystem::create_directories(path);
    }
    ~TestFolder() { std::filesystem::remove_all(path); }

    const std::string path;
};
