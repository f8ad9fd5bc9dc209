/*
 * Links a WebSocket on the main thread with a SocketLine on the network thread. Calls go over by
 * post; events come back through Tell and run in the next Deliver, which is where they change
 * state_. The line's listener holds the socket, while the socket holds the line only weakly, so
 * the two do not keep each other alive once the line lets go of its listener.
 */
#include "engine/net/web_socket.h"

#include <boost/asio/post.hpp>

#include "engine/data/text.h"
#include "engine/net/address.h"
#include "engine/net/connection_log.h"
#include "engine/net/network_thread.h"
#include "engine/net/socket_line.h"
#include "engine/time/time.h"

namespace {

void Tell(std::function<void()> news) { NetworkThread::Get().Tell(std::move(news)); }

std::string Read(const WebSocket::Reader& reader, std::string bytes) {
    try {
        return reader ? reader(bytes) : std::move(bytes);
    } catch (const std::exception&) {
        return {};
    }
}

}  // namespace

Shared<WebSocket> WebSocket::Open(const std::string& address, Reader reader) {
    Shared<WebSocket> socket = std::make_shared<WebSocket>();
    // Carries what happens on the network thread to the main thread.
    const SocketLine::Listener listener{
        .opened =
            [socket] {
                Tell([socket] {
                    // Close may have been called while this news was waiting; then the socket
                    // stays Closing and opened is not raised.
                    if (socket->state_ != SocketState::Connecting) return;
                    socket->state_ = SocketState::Open;
                    ConnectionLog::Write("open");
                    socket->opened(socket);
                });
            },
        .arriving = [socket] { Tell([socket] { socket->lastPart_ = Time::RealNow(); }); },
        .received =
            [socket, reader = std::move(reader)](std::string bytes) {
                // Taken first, since the bytes are moved away below.
                const auto size = std::to_string(bytes.size());
                // Read runs here, before Tell takes the news, so a slow reader does not hold up
                // the main thread.
                Tell([=, message = Read(reader, std::move(bytes))] {
                    ConnectionLog::Write(Join("received ", size, " bytes"));
                    socket->received(socket, message);
                });
            },
        .closed =
            [socket](int status, const std::string& reason) {
                Tell([=] {
                    socket->state_ = SocketState::Closed;
                    ConnectionLog::Write(Join("closed with ", std::to_string(status), ": ", reason));
                    socket->closed(socket, status, reason);
                });
            },
    };
    try {
        ConnectionLog::Write("connecting to " + Address(address).server);
        const auto line = SocketLine::Make(address, listener);
        socket->line_ = line;
        boost::asio::post(NetworkThread::Get().io, [line] { line->Start(); });
    } catch (const std::exception& error) {
        // An exception is told like a lost connection, in a later Deliver, so the caller has the
        // socket and can subscribe first.
        listener.closed(lostConnection, error.what());
    }
    return socket;
}

void WebSocket::Send(std::string message) {
    const auto line = line_.lock();
    // A message sent before the socket is open or after Close is dropped, not queued.
    if (state_ != SocketState::Open || !line) return;
    ConnectionLog::Write(Join("sending ", std::to_string(message.size()), " bytes"));
    boost::asio::post(NetworkThread::Get().io,
                      [line, message = std::move(message)]() mutable { line->Send(std::move(message)); });
}

void WebSocket::Close() {
    // A second Close does nothing. The state becomes Closed only with the news from the line.
    if (state_ == SocketState::Closing || state_ == SocketState::Closed) return;
    state_ = SocketState::Closing;
    if (const auto line = line_.lock()) boost::asio::post(NetworkThread::Get().io, [line] { line->Close(); });
}
