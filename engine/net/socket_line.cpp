/*
 * Drives one web socket as a chain of asynchronous steps: Start opens the connection, Greet shakes
 * hands, then Read repeats itself while Write empties the queue. Their handlers go through Then,
 * which leads an error to Fail and from there to End. Nothing is locked, so the methods must run
 * on the network thread.
 */
#include "engine/net/socket_line.h"

#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>

#include "engine/net/network_stream.h"
#include "engine/net/network_thread.h"
#include "engine/net/web_socket.h"

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using boost::system::error_code;

// Each step starts the next one; a step that fails closes the line.
class Line final : public SocketLine, public std::enable_shared_from_this<Line> {
    // The handler holds a reference to the line, so the next step may use a bare this. The unused
    // size lets it serve steps that report a byte count and those that do not. What still
    // completes after End is ignored.
    auto Then(auto next) {
        return [self = shared_from_this(), next](error_code error, std::size_t = 0) {
            if (self->isEnded_) return;
            error ? self->Fail(error) : next();
        };
    }

public:
    Line(const std::string& address, Listener listener) : address_(address), listener_(std::move(listener)) {}

    void Start() override {
        Connection().tcp.expires_after(std::chrono::seconds(15));
        Connection().Open(address_, Then([this] { Greet(); }));
    }

    void Send(std::string message) override {
        unsent_.push_back(std::move(message));
        // Only one write may be under way. Of three messages sent in a row the first starts Write,
        // and the others follow as each one completes; before the handshake all of them wait.
        if (isOpen_ && unsent_.size() == 1) Write();
    }

    void Close() override {
        if (!isOpen_) return End(WebSocket::lostConnection, "closed before it was open");
        isClosing_ = true;
        stream_.async_close(websocket::close_code::normal, Then([] {}));
    }

private:
    NetworkStream& Connection() { return stream_.next_layer(); }

    void Greet() {
        Connection().tcp.expires_never();
        // A server that says nothing for so long, not even to a ping, is gone.
        stream_.set_option(
            websocket::stream_base::timeout{std::chrono::seconds(15), std::chrono::seconds(30), true});
        stream_.read_message_max(64 << 20);
        stream_.binary(true);
        stream_.async_handshake(address_.server, address_.path, Then([this] {
                                    isOpen_ = true;
                                    listener_.opened();
                                    if (!unsent_.empty()) Write();
                                    Read();
                                }));
    }

    void Read() {
        constexpr std::size_t part = 65536;
        stream_.async_read_some(buffer_, part, Then([this] {
                                    // A message of 200000 bytes takes at least four reads of up to
                                    // 65536, so arriving is called three times or more before
                                    // HandOn.
                                    stream_.is_message_done() ? HandOn() : listener_.arriving();
                                    Read();
                                }));
    }

    void HandOn() {
        // Text messages are dropped, but the buffer is emptied after them too, or they would run
        // into the next message.
        if (stream_.got_binary()) listener_.received(beast::buffers_to_string(buffer_.data()));
        buffer_.clear();
    }

    void Write() {
        // The buffer only points at the queued string, so that must stay in the queue until it is
        // written.
        stream_.async_write(asio::buffer(unsent_.front()), Then([this] {
                                unsent_.pop_front();
                                if (!unsent_.empty()) Write();
                            }));
    }

    void Fail(error_code error) {
        // After our own Close, whatever error ends the reading counts as a normal end.
        if (isClosing_) return End(WebSocket::normalClosure, "");
        if (error != websocket::error::closed) return End(WebSocket::lostConnection, error.message());
        const auto& reason = stream_.reason();
        End(reason.code, reason.reason.c_str());
    }

    void End(int status, std::string reason) {
        // Set first, so that the handlers set off by closing the connection do not come here
        // again.
        isEnded_ = true;
        Connection().Close();
        listener_.closed(status, std::move(reason));
        // What the listener keeps alive ends on the main thread.
        NetworkThread::Get().Tell([last = std::exchange(listener_, {})] {});
    }

    const Address address_;
    Listener listener_;
    websocket::stream<NetworkStream> stream_;
    beast::flat_buffer buffer_;
    std::deque<std::string> unsent_;  // the first one is being sent
    bool isOpen_ = false;
    bool isClosing_ = false;  // because we want it
    bool isEnded_ = false;
};

}  // namespace

std::shared_ptr<SocketLine> SocketLine::Make(const std::string& address, Listener listener) {
    return std::make_shared<Line>(address, std::move(listener));
}
