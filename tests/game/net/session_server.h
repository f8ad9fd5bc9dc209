#pragma once

#include "game/common/message_frame.h"
#include "tests/web_socket_server.h"

/// A game server on this machine that does with each message what the test says.
class SessionServer {
public:
    static constexpr auto sessionKey = "first second third";

    using Stream = WebSocketServer::Stream;
    /// Runs on the server's thread.
    using Rule = std::function<void(Stream& stream, const MessageFrame& message)>;

    explicit SessionServer(Rule rule)
        : server_([rule = std::move(rule)](Stream& stream, const std::string& bytes) {
              rule(stream, MessageFrame::Decipher(bytes, sessionKey));
          }) {}

    std::string Host() const { return server_.Host(); }

    static void Send(Stream& stream, const MessageFrame& message) {
        stream.Send(message.Encipher(sessionKey));
    }

private:
    WebSocketServer server_;
};
