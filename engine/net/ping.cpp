/*
 * Measures how long a host takes to answer a TCP connection to port 80. The constructor only posts
 * the work to the network thread; there a Knock resolves the name, connects and writes the
 * milliseconds into an atomic that it shares with the Ping, so either may be gone before the
 * other. The pending handlers keep the Knock alive.
 */
#include "engine/net/ping.h"

#include <boost/asio/connect.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <chrono>

#include "engine/net/network_thread.h"

namespace {

using Tcp = boost::asio::ip::tcp;
using boost::system::error_code;
using Clock = std::chrono::steady_clock;

struct Knock : std::enable_shared_from_this<Knock> {
    Knock(boost::asio::io_context& io, std::shared_ptr<std::atomic<int>> answer)
        : resolver(io), socket(io), timer(io), answer(std::move(answer)) {}

    void Start(const std::string& host) {
        timer.expires_after(std::chrono::seconds(5));
        timer.async_wait([self = shared_from_this()](error_code error) {
            if (error) return;
            // Both calls make a pending step finish with an error, so the answer stays -1 after
            // five seconds without one.
            self->resolver.cancel();
            self->socket.close();
        });
        resolver.async_resolve(host, "80", [self = shared_from_this()](error_code error, const auto& places) {
            if (error || places.empty()) return self->End();
            // The name lookup is not part of the measured time.
            self->start = Clock::now();
            self->socket.async_connect(*places.begin(), [self](error_code error) {
                if (!error || error == boost::asio::error::connection_refused) {
                    const auto time =
                        std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - self->start);
                    *self->answer = static_cast<int>(time.count());
                }
                self->End();
            });
        });
    }
    // Otherwise the waiting timer would keep the Knock alive for the rest of the five seconds.
    void End() { timer.cancel(); }

    Tcp::resolver resolver;
    Tcp::socket socket;
    boost::asio::steady_timer timer;
    Clock::time_point start;
    const std::shared_ptr<std::atomic<int>> answer;
};

}  // namespace

Ping::Ping(const std::string& host) {
    auto& io = NetworkThread::Get().io;
    boost::asio::post(
        io, [&io, host, answer = milliseconds_] { std::make_shared<Knock>(io, answer)->Start(host); });
}
