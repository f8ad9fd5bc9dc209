#include "engine/net/http_exchange.h"

#include <boost/asio/connect.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>

#include "engine/net/address.h"
#include "engine/net/network_thread.h"

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using boost::system::error_code;
using Tcp = asio::ip::tcp;

// One request on a connection of its own. Each step starts the next one; the last one answers.
class Exchange : public std::enable_shared_from_this<Exchange> {
    // The next step, which comes only if the one before has succeeded.
    template <class Next>
    auto Then(Next next) {
        return
            [self = shared_from_this(), next](
                error_code error, const auto&... result) -> std::invoke_result_t<Next, decltype(result)...> {
                if (!self->answer_) return;
                if (error) return self->Answer({.error = error.message()});
                next(result...);
            };
    }

public:
    Exchange(HttpRequest request, std::function<void(HttpReply)> answer)
        : address_(request.address),
          resolver_(network_.io),
          stream_(network_.io, network_.tls),
          timer_(network_.io),
          answer_(std::move(answer)) {
        request_.method_string(request.method);
        request_.target(address_.path);
        request_.set(http::field::host, address_.server);
        request_.set(http::field::connection, "close");
        if (!request.contentType.empty()) request_.set(http::field::content_type, request.contentType);
        request_.body() = std::move(request.body);
        request_.prepare_payload();
        parser_.body_limit(256 << 20);
        timer_.expires_after(std::chrono::microseconds(static_cast<long>(request.timeout * 1e6)));
    }

    void Start() {
        timer_.async_wait([self = shared_from_this()](error_code error) {
            if (error) return;
            self->Answer({.error = "there was no reply in time"});
        });
        resolver_.async_resolve(
            address_.host, address_.port, Then([this](const Tcp::resolver::results_type& places) {
                Socket().async_connect(places, Then([this](const Tcp::endpoint&) { Greet(); }));
            }));
    }

private:
    beast::tcp_stream& Socket() { return beast::get_lowest_layer(stream_); }

    void Greet() {
        if (!address_.isSecure) return Send(Socket());
        SSL_set_tlsext_host_name(stream_.native_handle(), address_.host.c_str());
        stream_.set_verify_callback(asio::ssl::host_name_verification(address_.host));
        stream_.async_handshake(asio::ssl::stream_base::client, Then([this] { Send(stream_); }));
    }

    template <class Stream>
    void Send(Stream& stream) {
        http::async_write(stream, request_, Then([this, &stream](std::size_t) {
                              http::async_read(stream, buffer_, parser_,
                                               Then([this](std::size_t) { Read(); }));
                          }));
    }

    void Read() {
        auto& response = parser_.get();
        HttpReply reply{.status = static_cast<int>(response.result_int())};
        if (http::to_status_class(response.result()) != http::status_class::successful)
            reply.error = std::to_string(reply.status) + " " + std::string(response.reason());
        reply.body = std::move(response.body());
        Answer(std::move(reply));
    }

    void Answer(HttpReply reply) {
        if (!answer_) return;
        std::exchange(answer_, nullptr)(std::move(reply));
        timer_.cancel();
        resolver_.cancel();
        Socket().close();
    }

    NetworkThread& network_ = NetworkThread::Get();
    const Address address_;
    Tcp::resolver resolver_;
    beast::ssl_stream<beast::tcp_stream> stream_;
    asio::steady_timer timer_;
    std::function<void(HttpReply)> answer_;  // none once it was given
    http::request<http::string_body> request_;
    http::response_parser<http::string_body> parser_;
    beast::flat_buffer buffer_;
};

}  // namespace

void StartExchange(HttpRequest request, std::function<void(HttpReply)> answer) {
    try {
        const auto exchange = std::make_shared<Exchange>(std::move(request), answer);
        asio::post(NetworkThread::Get().io, [exchange] { exchange->Start(); });
    } catch (const std::exception& error) {
        answer({.error = error.what()});
    }
}
