/*
 * Carries out one HTTP request as a chain of asynchronous steps: open, send, receive until the
 * parser is done, read the result. Then wraps the follower of each step, turns an error into the
 * answer and keeps the Exchange alive while a step is pending. A timer runs beside the chain and
 * is set anew whenever something arrives. Whichever comes first, result, error or timeout, gives
 * the one answer and ends the rest.
 */
#include "engine/net/http_exchange.h"

#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>

#include "engine/net/network_stream.h"
#include "engine/net/network_thread.h"

namespace {

namespace asio = boost::asio;
namespace http = boost::beast::http;
using boost::system::error_code;

// One request on a connection of its own. Each step starts the next one; the last one answers.
class Exchange : public std::enable_shared_from_this<Exchange> {
    // The next step, which comes only if the one before has succeeded.
    auto Then(auto next) {
        // A step may still finish after the timeout has answered; the empty answer_ then stops the
        // chain.
        return [self = shared_from_this(), next](error_code error, std::size_t = 0) {
            if (!self->answer_) return;
            error ? self->Answer({.error = error.message()}) : next();
        };
    }

public:
    Exchange(HttpRequest request, std::function<void(HttpReply)> answer)
        : address_(request.address),
          timeout_(static_cast<long>(request.timeout * 1e6)),
          progress_(request.progress),
          timer_(NetworkThread::Get().io),
          answer_(std::move(answer)) {
        request_.method_string(request.method);
        request_.target(address_.path);
        request_.set(http::field::host, address_.server);
        request_.set(http::field::connection, "close");
        if (!request.contentType.empty()) request_.set(http::field::content_type, request.contentType);
        request_.body() = std::move(request.body);
        // After the body is set, because the Content-Length is worked out from it.
        request_.prepare_payload();
        // In bytes, thus 256 MiB; a longer body ends in an error instead of filling the memory.
        parser_.body_limit(256 << 20);
    }

    void Start() {
        Wait();
        stream_.Open(address_, Then([this] {
                         Wait();
                         Send();
                     }));
    }

private:
    /// Anew with all that comes: a slow line is no dead one.
    void Wait() {
        // Setting a new time cancels the wait before, whose handler then gets an error and returns
        // without answering.
        timer_.expires_after(timeout_);
        timer_.async_wait([self = shared_from_this()](error_code error) {
            if (error) return;
            self->Answer({.error = "there was no reply in time"});
        });
    }

    void Send() {
        http::async_write(stream_, request_, Then([this] { Receive(); }));
    }

    void Receive() {
        if (parser_.is_done()) return Read();
        http::async_read_some(stream_, buffer_, parser_, Then([this] {
                                  Wait();
                                  if (progress_) *progress_ = std::ssize(parser_.get().body());
                                  Receive();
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
        // Emptied before the call, so that nothing can answer a second time. Cancelling the timer
        // and closing the stream afterwards make the pending handlers finish and let go of the
        // Exchange.
        std::exchange(answer_, nullptr)(std::move(reply));
        timer_.cancel();
        stream_.Close();
    }

    const Address address_;
    const std::chrono::microseconds timeout_;
    const HttpProgress progress_;
    NetworkStream stream_;
    asio::steady_timer timer_;
    std::function<void(HttpReply)> answer_;  // none once it was given
    http::request<http::string_body> request_;
    http::response_parser<http::string_body> parser_;
    boost::beast::flat_buffer buffer_;
};

}  // namespace

void StartExchange(HttpRequest request, std::function<void(HttpReply)> answer) {
    try {
        // The callback is copied, not moved, because the catch below still needs it. An address
        // that can't be parsed throws here and is answered at once, on the caller's thread.
        const auto exchange = std::make_shared<Exchange>(std::move(request), answer);
        asio::post(NetworkThread::Get().io, [exchange] { exchange->Start(); });
    } catch (const std::exception& error) {
        answer({.error = error.what()});
    }
}
