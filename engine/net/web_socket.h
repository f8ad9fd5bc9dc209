#pragma once

#include <functional>

#include "engine/object/event.h"

class SocketLine;

ENUM(SocketState, Connecting, Open, Closing, Closed)

/// A connection to a server that carries binary messages both ways. Its events come one at a time between the
/// frames and tell which socket they are of, since an old one may still have something to say.
class WebSocket {
public:
    static constexpr int normalClosure = 1000;
    static constexpr int lostConnection = 1006;

    /// What a message says. It runs on the network thread; when it throws, the message arrives empty.
    using Reader = std::function<std::string(const std::string& bytes)>;

    /// Begins to connect to "ws://host:port/path" or "wss://...". A connection that fails is one that closes.
    /// The socket lives until then, whoever keeps it.
    static Shared<WebSocket> Open(const std::string& address, Reader reader = {});

    void Send(std::string message);
    void Close();
    SocketState State() const { return state_; }
    /// When a part of a long message has come, in real time. What follows it is late, but not lost.
    double LastPart() const { return lastPart_; }

    Event<Shared<WebSocket>> opened;
    Event<Shared<WebSocket>, std::string> received;
    Event<Shared<WebSocket>, int, std::string> closed;  // with the status code and the reason

private:
    SocketState state_ = SocketState::Connecting;
    double lastPart_ = 0;
    std::weak_ptr<SocketLine> line_;
};
