#include "engine/net/socket_line.h"

#include <boost/asio/connect.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <deque>

#include "engine/net/address.h"
#include "engine/net/network_thread.h"
#include "engine/net/web_socket.h"

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using boost::system::error_code;
using Tcp = asio::ip::tcp;
using PlainStream = beast::tcp_stream;
using TlsStream = asio::ssl::stream<beast::tcp_stream>;

// Each step starts the next one; a step that fails closes the line.
template <class Stream>
class Line final : public SocketLine, public std::enable_shared_from_this<Line<Stream>> {
public:
    template <class... Tls>
    Line(Address address, Listener listener, Tls&... tls)
        : address_(std::move(address)),
          listener_(std::move(listener)),
          resolver_(NetworkThread::Get().io),
          stream_(NetworkThread::Get().io, tls...) {}

    void Start() override {
        resolver_.async_resolve(
            address_.host, address_.port, Then([this](const Tcp::resolver::results_type& places) {
                Socket().expires_after(std::chrono::seconds(15));
                Socket().async_connect(places, Then([this](const Tcp::endpoint&) {
                                           // Many small messages: each must leave at once.
                                           Socket().socket().set_option(Tcp::no_delay(true));
                                           Secure();
                                       }));
            }));
    }

    void Send(std::string message) override {
        unsent_.push_back(std::move(message));
        if (isOpen_ && unsent_.size() == 1) Write();
    }

    void Close() override {
        if (!isOpen_) return End(WebSocket::lostConnection, "closed before it was open");
        isClosing_ = true;
        stream_.async_close(websocket::close_code::normal, Then([] {}));
    }

private:
    template <class Next>
    auto Then(Next next) {
        return
            [self = this->shared_from_this(), next](
                error_code error, const auto&... result) -> std::invoke_result_t<Next, decltype(result)...> {
                if (self->isEnded_) return;
                error ? self->Fail(error) : next(result...);
            };
    }

    beast::tcp_stream& Socket() { return beast::get_lowest_layer(stream_); }

    void Secure() {
        if constexpr (std::is_same_v<Stream, TlsStream>) {
            auto& tls = stream_.next_layer();
            SSL_set_tlsext_host_name(tls.native_handle(), address_.host.c_str());
            tls.set_verify_callback(asio::ssl::host_name_verification(address_.host));
            tls.async_handshake(asio::ssl::stream_base::client, Then([this] { Greet(); }));
        } else {
            Greet();
        }
    }

    void Greet() {
        Socket().expires_never();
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
        stream_.async_read(buffer_, Then([this](std::size_t) {
                               if (stream_.got_binary())
                                   listener_.received(beast::buffers_to_string(buffer_.data()));
                               buffer_.clear();
                               Read();
                           }));
    }

    void Write() {
        stream_.async_write(asio::buffer(unsent_.front()), Then([this](std::size_t) {
                                unsent_.pop_front();
                                if (!unsent_.empty()) Write();
                            }));
    }

    void Fail(error_code error) {
        if (isClosing_) return End(WebSocket::normalClosure, "");
        if (error != websocket::error::closed) return End(WebSocket::lostConnection, error.message());
        const auto& reason = stream_.reason();
        End(reason.code, reason.reason.c_str());
    }

    void End(int status, std::string reason) {
        isEnded_ = true;
        resolver_.cancel();
        Socket().close();
        listener_.closed(status, std::move(reason));
        // What the listener keeps alive ends on the main thread.
        NetworkThread::Get().Tell([last = std::exchange(listener_, {})] {});
    }

    const Address address_;
    Listener listener_;
    Tcp::resolver resolver_;
    websocket::stream<Stream> stream_;
    beast::flat_buffer buffer_;
    std::deque<std::string> unsent_;  // the first one is being sent
    bool isOpen_ = false;
    bool isClosing_ = false;  // because we want it
    bool isEnded_ = false;
};

}  // namespace

std::shared_ptr<SocketLine> SocketLine::Make(const std::string& text, Listener listener) {
    const Address address(text);
    if (!address.isSecure) return std::make_shared<Line<PlainStream>>(address, std::move(listener));
    return std::make_shared<Line<TlsStream>>(address, std::move(listener), NetworkThread::Get().tls);
}
