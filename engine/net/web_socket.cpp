#include "engine/net/web_socket.h"

#include <boost/asio/post.hpp>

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
                        socket->opened(socket);
                    });
                },
            .received =
                [socket = socket_](std::string message) {
                    Tell([=, message = std::move(message)] { socket->received(socket, message); });
                },
            .closed =
                [socket = socket_](int status, std::string reason) {
                    Tell([=, reason = std::move(reason)] {
                        socket->state_ = SocketState::Closed;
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
    boost::asio::post(NetworkThread::Get().io,
                      [line, message = std::move(message)]() mutable { line->Send(std::move(message)); });
}

void WebSocket::Close() {
    if (state_ == SocketState::Closing || state_ == SocketState::Closed) return;
    state_ = SocketState::Closing;
    if (const auto line = line_.lock()) boost::asio::post(NetworkThread::Get().io, [line] { line->Close(); });
}
