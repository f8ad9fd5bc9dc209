#pragma once

#include <gtest/gtest.h>

#include <thread>

#include "server/game_server.h"
#include "server/handshakes.h"
#include "server/listener.h"
#include "server/tables.h"
#include "server/web_site.h"
#include "tests/temporary_folder.h"

/// A server on a thread of its own, with accounts that last as long as the folder.
class RunningServer {
public:
    /// What it is to do first happens on its own thread, as all that touches the server must.
    explicit RunningServer(const std::string& folder, std::function<void(GameServer&)> first = {})
        : server((LoadTables(), folder)),
          site(folder, "http://" + listener.Address(), deployment, handshakes, server),
          thread_([this, first] {
              if (first) first(server);
              listener.Serve(site, server, handshakes);
          }) {}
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
