#pragma once

#include "game/data/deployment.h"
#include "server/handshakes.h"

class GameServer;

struct WebRequest {
    std::string host;  // the address of the machine that asks
    bool isPost = false;
    std::string path;  // without a query
    std::string body;
};

struct WebReply {
    int status = 200;
    std::string body;
    std::string contentType = "text/plain; charset=utf-8";
    std::shared_ptr<const std::string> file = nullptr;  // instead of the body
};

/// What the server answers over HTTP: the remote configuration, the content host's files, and the config
/// server.
class WebSite {
public:
    /// The address is where clients reach this server: "http://127.0.0.1:8080".
    WebSite(std::string folder, std::string address, const Deployment& deployment, Handshakes& handshakes,
            GameServer& server);

    WebReply Answer(const WebRequest& request);

    /// The record "config" of servers at this address.
    static std::string ServiceConfig(const std::string& address);

private:
    std::string RemoteConfig() const;
    std::string SheetNames() const;
    WebReply ContentFile(std::string_view path) const;
    WebReply ConfigServer(const WebRequest& request);
    WebReply StoreReport(const WebRequest& request);

    const std::string folder_, address_;
    const Deployment& deployment_;
    Handshakes& handshakes_;
    GameServer& server_;
    int reports_ = 0;
};
