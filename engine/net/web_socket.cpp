#include "engine/net/web_socket.h"

#include <boost/asio/post.hpp>

#include "engine/data/text.h"
#include "engine/net/address.h"
#include "engine/net/connection_log.h"
#include "engine/net/network_thread.h"
#include "engine/net/socket_line.h"

// Carries what happens on the network thread to the socket on the main thread.
class SocketNews {
public:
    explicit SocketNews(Shared<WebSocket> socket) : socket_(std::move(socket)) {}

    SocketLine::Listener Listener() const {
        return {
            .opened =
                [socket = socket_] {
                    Tell([=] {
                        if (socket->state_ != SocketState::Connecting) return;
                        socket->state_ = SocketState::Open;
                        ConnectionLog::Write("open");
                        socket->opened(socket);
                    });
                },
            .received =
                [socket = socket_](std::string message) {
                    Tell([=, message = std::move(message)] {
                        ConnectionLog::Write(Join("received ", std::to_string(message.size()), " bytes"));
                        socket->received(socket, message);
                    });
                },
            .closed =
                [socket = socket_](int status, std::string reason) {
                    Tell([=, reason = std::move(reason)] {
                        socket->state_ = SocketState::Closed;
                        ConnectionLog::Write(Join("closed with ", std::to_string(status), ": ", reason));
                        socket->closed(socket, status, reason);
                    });
                },
        };
    }

private:
    static void Tell(std::function<void()> news) { NetworkThread::Get().Tell(std::move(news)); }

    const Shared<WebSocket> socket_;
};

Shared<WebSocket> WebSocket::Open(const std::string& address) {
    const Shared<WebSocket> socket = std::make_shared<WebSocket>();
    const auto listener = SocketNews(socket).Listener();
    try {
        ConnectionLog::Write("connecting to " + Address(address).server);
        const auto line = SocketLine::Make(address, listener);
        socket->line_ = line;
        boost::asio::post(NetworkThread::Get().io, [line] { line->Start(); });
    } catch (const std::exception& error) {
        listener.closed(lostConnection, error.what());
    }
    return socket;
}

void WebSocket::Send(std::string message) {
    const auto line = line_.lock();
    if (state_ != SocketState::Open || !line) return;
    ConnectionLog::Write(Join("sending ", std::to_string(message.size()), " bytes"));
    boost::asio::post(NetworkThread::Get().io,
                      [line, message = std::move(message)]() mutable { line->Send(std::move(message)); });
}

void WebSocket::Close() {
    if (state_ == SocketState::Closing || state_ == SocketState::Closed) return;
    state_ = SocketState::Closing;
    if (const auto line = line_.lock()) boost::asio::post(NetworkThread::Get().io, [line] { line->Close(); });
}
