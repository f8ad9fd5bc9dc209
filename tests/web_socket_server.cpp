/*
 * Hands each message of a WebSocket connection to the test's rule, along with a Socket through
 * which the rule can answer, close or drop. All of it runs on the thread of the TestServer, one
 * connection after another.
 */
#include "tests/web_socket_server.h"

#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>

#include "tests/test_server.h"

namespace {

class Socket final : public WebSocketServer::Stream {
public:
    explicit Socket(TestServer::Connection& connection) : stream_(connection) {
        connection.set_option(boost::asio::ip::tcp::no_delay(true));
        // Does the WebSocket handshake, which must be over before anything is read or written.
        stream_.accept();
        stream_.binary(true);
    }

    std::string Receive() {
        boost::beast::flat_buffer buffer;
        stream_.read(buffer);
        return boost::beast::buffers_to_string(buffer.data());
    }
    void Send(const std::string& bytes) override { stream_.write(boost::asio::buffer(bytes)); }
    void Close(int status) override { stream_.close(boost::beast::websocket::close_code(status)); }
    // Closes the TCP socket below the WebSocket layer, so the client gets no close frame.
    void Drop() override { stream_.next_layer().close(); }

private:
    boost::beast::websocket::stream<TestServer::Connection&> stream_;
};

}  // namespace

WebSocketServer::WebSocketServer(Rule rule)
    : server_(std::make_unique<TestServer>([rule = std::move(rule)](TestServer::Connection& connection) {
          // The loop has no end of its own: once the connection is gone, Receive throws, and
          // TestServer catches that and waits for the next client.
          for (Socket socket(connection);;) rule(socket, socket.Receive());
      })) {}

WebSocketServer::~WebSocketServer() = default;

std::string WebSocketServer::Host() const { return server_->Host(); }
