#pragma once

#include <functional>
#include <memory>
#include <string>

class GameServer;
class Handshakes;
class WebSite;

/// What stands for a machine where tries are counted. With IPv6 it takes a new address whenever it likes, but
/// only within the network of its home.
std::string HomeOf(const std::string& address);

/// The port of the server: pages over HTTP, and the sockets of the clients at /login/DEVICE and /game/DEVICE.
class Listener {
public:
    /// Port 0 takes a free one. Throws when it cannot listen there.
    Listener(const std::string& host, unsigned short port);
    ~Listener();

    std::string Address() const;  // "127.0.0.1:8080"

    /// Until Stop, which may come from another thread or from the signals that end a program.
    void Serve(WebSite& site, GameServer& server, Handshakes& handshakes);
    void Stop();

private:
    struct Network;
    std::unique_ptr<Network> network_;
};
