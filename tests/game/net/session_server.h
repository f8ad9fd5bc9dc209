#pragma once

#include <condition_variable>

#include "game/common/message_frame.h"
#include "tests/test_server.h"

/// A game server on this machine that does with each message what the test says.
class SessionServer {
public:
    static constexpr auto sessionKey = "first second third";

    using Stream = boost::beast::websocket::stream<TestServer::Connection&>;
    /// Runs on the server's thread.
    using Rule = std::function<void(Stream& stream, const MessageFrame& message)>;

    explicit SessionServer(Rule rule)
        : rule_(std::move(rule)),
          server_([this](TestServer::Connection& connection) { Serve(connection); }) {}

    std::string Host() const { return server_.Host(); }

    static void Send(Stream& stream, const MessageFrame& message) {
        SendBytes(stream, message.Encipher(sessionKey));
    }
    static void SendBytes(Stream& stream, const std::string& bytes) {
        stream.binary(true);
        stream.write(boost::asio::buffer(bytes));
    }

private:
    void Serve(TestServer::Connection& connection) {
        connection.set_option(boost::asio::ip::tcp::no_delay(true));
        Stream stream(connection);
        stream.accept();
        for (;;) {
            boost::beast::flat_buffer buffer;
            stream.read(buffer);
            rule_(stream, MessageFrame::Decipher(boost::beast::buffers_to_string(buffer.data()), sessionKey));
        }
    }

    const Rule rule_;
    TestServer server_;
};
