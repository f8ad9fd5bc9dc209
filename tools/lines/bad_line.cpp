/*
 * Passes TCP connections on from a port of its own to a server on the same machine and makes them
 * as slow and uneven as a poor line. Accept gives each connection two Ways, one for each
 * direction. In a Way one coroutine reads and stamps each packet with the time it is due, the
 * other waits for that time and writes; they share the queue and run on the same io_context, which
 * Run drives. The end of either direction closes both sockets and so ends the other.
 */
#include "tools/lines/bad_line.h"

#include <boost/asio/awaitable.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/asio/write.hpp>
#include <deque>
#include <random>

#include "engine/data/text.h"
#include "tests/journeys/network.h"

namespace asio = boost::asio;
using Tcp = asio::ip::tcp;
using Clock = std::chrono::steady_clock;

namespace {

Clock::duration Milliseconds(double count) {
    return std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double, std::milli>(count));
}

/// One direction of a connection.
class Way : public std::enable_shared_from_this<Way> {
public:
    Way(std::shared_ptr<Tcp::socket> from, std::shared_ptr<Tcp::socket> to, BadLine::Quality quality,
        const std::atomic<bool>& isNarrow)
        : from_(std::move(from)),
          to_(std::move(to)),
          news_(from_->get_executor()),
          quality_(quality),
          isNarrow_(isNarrow) {}

    static void Open(const std::shared_ptr<Way>& way) {
        const auto executor = way->from_->get_executor();
        // Each coroutine holds a pointer to the Way as its parameter, so the Way lives until both
        // have ended.
        asio::co_spawn(executor, way->Take(way), asio::detached);
        asio::co_spawn(executor, way->Give(way), asio::detached);
    }

private:
    struct Packet {
        Clock::time_point due;
        std::string bytes;
    };

    asio::awaitable<void> Take([[maybe_unused]] std::shared_ptr<Way> self) {
        char buffer[65536];
        asio::steady_timer room(from_->get_executor());
        try {
            for (;;) {
                const double rate = isNarrow_ ? quality_.kilobytes : 0;
                constexpr std::size_t packet = 1400;
                if (rate > 0) {  // no more fits into the line
                    // Reads again when the last packet is due within 300 ms. Until then bytes stay
                    // in the socket, and TCP's flow control slows the sender.
                    room.expires_at(last_ - Milliseconds(300));
                    co_await room.async_wait(asio::use_awaitable);
                }
                const auto count = co_await from_->async_read_some(
                    asio::buffer(buffer, rate > 0 ? packet : sizeof buffer), asio::use_awaitable);
                // Not before the packet ahead, since a stream must keep its order. A narrow line
                // adds the time for sending: 1400 bytes at 100 kilobytes take 14 ms.
                last_ = std::max(Clock::now() + Delay(), last_);
                if (rate > 0) last_ += Milliseconds(static_cast<double>(count) / rate);
                packets_.push_back({last_, std::string(buffer, count)});
                news_.cancel();
            }
        } catch (const boost::system::system_error&) {
            packets_.push_back({last_, ""});  // the end
            news_.cancel();
        }
    }

    asio::awaitable<void> Give([[maybe_unused]] std::shared_ptr<Way> self) {
        boost::system::error_code error;
        while (!error) {
            if (packets_.empty()) {
                // This time does not come; the cancel in the other coroutine ends the wait, and
                // the error it brings goes to isWoken, so that it neither throws nor ends the
                // loop.
                news_.expires_at(Clock::time_point::max());
                boost::system::error_code isWoken;
                co_await news_.async_wait(asio::redirect_error(asio::use_awaitable, isWoken));
                continue;
            }
            const auto packet = std::move(packets_.front());
            packets_.pop_front();
            asio::steady_timer timer(to_->get_executor(), packet.due);
            co_await timer.async_wait(asio::use_awaitable);
            if (packet.bytes.empty()) break;
            co_await asio::async_write(*to_, asio::buffer(packet.bytes),
                                       asio::redirect_error(asio::use_awaitable, error));
        }
        from_->close(error);
        to_->close(error);
    }

    Clock::duration Delay() {
        std::uniform_real_distribution<double> chance(0, 1);
        double delay = quality_.delay * (1 + quality_.jitter * (2 * chance(random_) - 1));
        // A loss costs the wait before sending again and one more way: at a delay of 100 it adds
        // 200 + 100 ms.
        if (chance(random_) < quality_.resent) delay += std::max(200.0, 2 * quality_.delay) + quality_.delay;
        const auto now = std::chrono::duration<double, std::milli>(Clock::now().time_since_epoch()).count();
        // The Ways read the same clock, so they fall silent together at the start of each 4000 ms.
        // With a silence of 500, what would arrive at 120 waits 380 more.
        const double since = std::fmod(now + delay, 4000);
        return Milliseconds(delay + std::max(quality_.silence - since, 0.0));
    }

    const std::shared_ptr<Tcp::socket> from_, to_;
    asio::steady_timer news_;
    const BadLine::Quality quality_;
    const std::atomic<bool>& isNarrow_;
    std::deque<Packet> packets_;
    Clock::time_point last_{};
    std::mt19937 random_{std::random_device()()};
};

asio::awaitable<void> Accept(Tcp::acceptor& acceptor, int server, BadLine::Quality quality,
                             const std::atomic<bool>& isNarrow) {
    for (;;) {
        const auto client =
            std::make_shared<Tcp::socket>(co_await acceptor.async_accept(asio::use_awaitable));
        const auto there = std::make_shared<Tcp::socket>(acceptor.get_executor());
        there->open(Tcp::v4());
        // Set before connecting, as the window is negotiated then. A small buffer keeps the
        // server's bytes from piling up here, where the line's limit does not hold them back.
        if (quality.kilobytes > 0) there->set_option(Tcp::socket::receive_buffer_size(8 << 10));
        there->connect({asio::ip::address_v4::loopback(), static_cast<unsigned short>(server)});
        for (const auto& socket : {client, there}) socket->set_option(Tcp::no_delay(true));
        Way::Open(std::make_shared<Way>(client, there, quality, isNarrow));
        Way::Open(std::make_shared<Way>(there, client, quality, isNarrow));
    }
}

}  // namespace

void BadLine::Take(int port, int server) {
    detourTo = port;
    detourFrom = server;
}

struct BadLine::Network {
    asio::io_context io{1};
    // Port 0 lets the system choose a free one, which can be asked for as soon as the BadLine
    // exists, before Run.
    Tcp::acceptor acceptor{io, Tcp::endpoint(asio::ip::address_v4::loopback(), 0)};
};

BadLine::Quality BadLine::Read(std::string_view text) {
    Quality quality;
    // The order of the numbers in the text: "100,0.2" sets delay and jitter and leaves the rest at
    // their defaults. A sixth number or an unreadable one throws.
    double* const values[]{&quality.delay, &quality.jitter, &quality.resent, &quality.kilobytes,
                           &quality.silence};
    const auto parts = Parts(text, ',');
    for (std::size_t i = 0; i < parts.size(); ++i) {
        if (i >= std::size(values) || !ReadNumber(parts[i], *values[i]))
            throw std::invalid_argument(Join("'", text, "' is no line"));
    }
    return quality;
}

BadLine::BadLine(Quality quality, int server)
    : network_(std::make_unique<Network>()), quality_(quality), server_(server) {}
// Defined here, where Network is complete, because the unique_ptr has to delete it.
BadLine::~BadLine() = default;

int BadLine::Port() const { return network_->acceptor.local_endpoint().port(); }

void BadLine::Run(const std::atomic<bool>& isNarrow) {
    auto& [io, acceptor] = *network_;
    asio::co_spawn(io, Accept(acceptor, server_, quality_, isNarrow), asio::detached);
    // Accept goes on waiting for the next connection, so run does not come back in normal work.
    // isNarrow is held by reference and has to outlive it.
    io.run();
    throw std::logic_error("a line has ended");
}
