#include "server/listener.h"

#include <netinet/tcp.h>
#include <sys/resource.h>

#include <boost/asio/awaitable.hpp>
#include <boost/asio/bind_executor.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/network_v6.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/strand.hpp>
#include <boost/asio/thread_pool.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <ctime>
#include <deque>
#include <thread>

#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/net/network_stream.h"
#include "server/game_server.h"
#include "server/handshakes.h"
#include "server/web_site.h"

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using Tcp = asio::ip::tcp;
using boost::system::error_code;
template <int name>
using TcpOption = asio::detail::socket_option::integer<IPPROTO_TCP, name>;
using UnsentLimit = TcpOption<TCP_NOTSENT_LOWAT>;

constexpr std::size_t longestMessage = 64 << 10;
constexpr std::size_t longestBody = 1 << 20;
constexpr std::size_t longestQueue = 4 << 20;  // bytes that a client has not taken yet
constexpr std::size_t longestDelay = 2 << 10;  // bytes behind which only the latest movement waits
constexpr auto patience = std::chrono::seconds(30);
constexpr std::size_t slowestLine = 10'000;  // bytes a second

/// A coroutine that awaits this goes on there.
template <class Executor>
auto GoTo(Executor executor) {
    return asio::post(asio::bind_executor(executor, asio::use_awaitable));
}

/// How long the processor has worked for this thread.
std::chrono::nanoseconds WorkOfThread() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

/// When the next message of a client may be read: mostly at once, for no game sends more. Who floods the
/// server waits himself, and nobody else does.
class ReadingPace {
public:
    using Clock = std::chrono::steady_clock;

    /// The last message has kept the game busy for so long.
    Clock::time_point Next(std::chrono::nanoseconds work) {
        constexpr std::chrono::nanoseconds interval = std::chrono::milliseconds(5);
        constexpr int parts = 20;                        // of the game's time; a client may take one
        constexpr auto saved = std::chrono::seconds(2);  // a bad connection brings many together
        next_ = std::max(next_, Clock::now() - saved) + std::max(interval, work * parts);
        return next_;
    }

private:
    Clock::time_point next_;
};

/// The socket of a client. It enciphers one message after the other and sends it, on a thread of the network;
/// others may tell it to from theirs.
class Line : public std::enable_shared_from_this<Line> {
public:
    Line(NetworkStream& stream, std::string key) : socket(std::move(stream.tcp)), key_(std::move(key)) {}

    void Send(const std::shared_ptr<const ServerMessage>& message) {
        asio::post(socket.get_executor(), [self = shared_from_this(), message] {
            self->Queue({message->Encipher(self->key_), message->mover, message->isFleeting});
        });
    }

    /// Once everything has gone out.
    void Close(websocket::close_code reason = websocket::close_code::normal) {
        asio::post(socket.get_executor(), [self = shared_from_this(), reason] {
            if (std::exchange(self->isClosing_, true)) return;
            self->reason_ = reason;
            if (self->frames_.empty()) self->SayGoodbye();
        });
    }

    websocket::stream<NetworkStream> socket;

private:
    struct Frame {
        std::string bytes;
        std::int64_t mover;
        bool isFleeting;
    };

    void Queue(Frame frame) {
        if (isClosing_ || (waiting_ > longestDelay && TakePlace(frame))) return;
        waiting_ += frame.bytes.size();
        frames_.push_back(std::move(frame));
        if (waiting_ > longestQueue) return socket.next_layer().Close();
        if (frames_.size() == 1) SendNext();
    }

    /// What somebody does now is told in place of what he did before, so that a narrow line shows all players
    /// equally late.
    bool TakePlace(Frame& frame) {
        const auto last = std::find_if(frames_.rbegin(), frames_.rend(),
                                       [&](const Frame& each) { return each.mover == frame.mover; });
        const bool isWaiting = last != frames_.rend() && &*last != &frames_.front();
        if (!frame.isFleeting || !isWaiting || !last->isFleeting) return false;
        waiting_ += frame.bytes.size() - last->bytes.size();
        *last = std::move(frame);
        return true;
    }

    void SendNext() {
        socket.async_write(asio::buffer(frames_.front().bytes),
                           [self = shared_from_this()](error_code error, std::size_t) {
                               if (error) return;  // the reader hears of it too
                               self->waiting_ -= self->frames_.front().bytes.size();
                               self->frames_.pop_front();
                               if (!self->frames_.empty()) return self->SendNext();
                               if (self->isClosing_) self->SayGoodbye();
                           });
    }
    void SayGoodbye() {
        socket.async_close(reason_, [self = shared_from_this()](error_code) {});
    }

    const std::string key_;
    std::deque<Frame> frames_;
    std::size_t waiting_ = 0;
    bool isClosing_ = false;
    websocket::close_reason reason_;
};

}  // namespace

struct Listener::Network {
    asio::thread_pool lines{std::max(std::thread::hardware_concurrency(), 2u)};  // ciphers and sockets
    asio::io_context game{1};  // the thread of the server itself; what waits in it belongs to the lines
    Tcp::acceptor acceptor{game};
    asio::signal_set signals{game, SIGINT, SIGTERM};
};

namespace {

/// To be used on the thread of the game only.
struct Services {
    asio::io_context& game;
    WebSite& site;
    GameServer& server;
    Handshakes& handshakes;
};

/// The session that a socket's address asks for; none when the address is wrong or the device has no key.
std::shared_ptr<Session> SessionFor(std::string_view target, const std::string& host,
                                    Handshakes& handshakes) {
    const auto steps = Parts(target, '/');
    if (steps.size() != 2 || (steps[0] != "login" && steps[0] != "game")) return {};
    const std::string device(steps[1]);
    const bool isLogin = steps[0] == "login";
    // What was heard of a game could be repeated on another line that has the same key.
    auto key = isLogin ? handshakes.KeyOf(device) : handshakes.TakeKey(device);
    if (key.empty()) return {};
    return std::make_shared<Session>(Session{.server = isLogin ? ServerKind::Login : ServerKind::Game,
                                             .host = host,
                                             .device = device,
                                             .cipherKey = std::move(key),
                                             .send = [](const auto&) {},
                                             .close = [] {}});
}

/// A phone without a signal does not say goodbye, and others would wait for its player. The system at the
/// other end answers these probes, also for a game that is silent or asleep.
void NoticeSilentLoss(Tcp::socket& socket) {
    constexpr int interval = 10;  // seconds
    socket.set_option(TcpOption<TCP_KEEPIDLE>(interval));
    socket.set_option(TcpOption<TCP_KEEPINTVL>(interval));
    socket.set_option(TcpOption<TCP_USER_TIMEOUT>(std::chrono::milliseconds(patience).count()));
    socket.set_option(Tcp::socket::keep_alive(true));
}

asio::awaitable<void> ServeSocket(std::shared_ptr<Line> line, std::shared_ptr<Session> session,
                                  http::request<http::string_body> request, Services services) {
    auto& socket = line->socket;
    auto& tcp = socket.next_layer().tcp;
    tcp.expires_never();
    tcp.socket().set_option(UnsentLimit(longestDelay));  // nor in the system
    NoticeSilentLoss(tcp.socket());
    socket.set_option(websocket::stream_base::timeout::suggested(beast::role_type::server));
    socket.read_message_max(longestMessage);
    socket.binary(true);
    std::string mistake;
    try {
        co_await socket.async_accept(request, asio::use_awaitable);
        // The session may outlive the network.
        session->send = [weak = std::weak_ptr(line)](const auto& message) {
            if (const auto line = weak.lock()) line->Send(message);
        };
        session->close = [weak = std::weak_ptr(line)] {
            if (const auto line = weak.lock()) line->Close();
        };
        co_await GoTo(services.game.get_executor());
        services.server.AwaitSignIn(session);
        co_await GoTo(socket.get_executor());
        beast::flat_buffer buffer;
        ReadingPace pace;
        std::chrono::nanoseconds work{};
        asio::steady_timer turn(socket.get_executor());
        for (;;) {
            turn.expires_at(pace.Next(work));
            if (turn.expiry() > ReadingPace::Clock::now()) co_await turn.async_wait(asio::use_awaitable);
            co_await socket.async_read(buffer, asio::use_awaitable);
            const auto bytes = buffer.data();
            const auto message = MessageFrame::Decipher(
                {static_cast<const char*>(bytes.data()), bytes.size()}, session->cipherKey);
            buffer.consume(buffer.size());
            co_await GoTo(services.game.get_executor());
            const auto before = WorkOfThread();
            services.server.Receive(session, message);
            work = WorkOfThread() - before;
            co_await GoTo(socket.get_executor());
        }
    } catch (const boost::system::system_error&) {  // the client is gone
    } catch (const std::exception& error) {
        mistake = error.what();
        line->Close(websocket::close_code::policy_error);
    }
    co_await GoTo(services.game.get_executor());
    if (!mistake.empty()) LogWarning(Join("a client at ", session->host, " was sent away: ", mistake));
    services.server.Leave(session);
    session->send = [](const auto&) {};
    session->close = [] {};
}

using Response = http::response<http::span_body<const char>>;

/// It goes out of the text, which has to stay until then.
Response Answer(WebSite& site, const std::string& host, http::request<http::string_body>& request,
                std::shared_ptr<const std::string>& text) {
    const auto target = std::string_view(request.target().data(), request.target().size());
    WebReply reply;
    try {
        reply = site.Answer({
            .host = host,
            .isPost = request.method() == http::verb::post,
            .path = std::string(target.substr(0, target.find('?'))),
            .body = std::move(request.body()),
        });
    } catch (...) {
        LogException("a page");
        reply = {.status = 500, .body = "this page has failed\n"};
    }
    text = reply.file ? reply.file : std::make_shared<const std::string>(std::move(reply.body));
    Response response(static_cast<http::status>(reply.status), request.version());
    response.set(http::field::content_type, reply.contentType);
    response.keep_alive(request.keep_alive());
    response.body() = {text->data(), text->size()};
    response.prepare_payload();
    return response;
}

/// A proxy on this machine says for whom it asks, behind whatever that one has said himself.
std::string HostOf(const http::request<http::string_body>& request, const asio::ip::address& peer) {
    const auto [first, end] = request.equal_range("X-Forwarded-For");
    if (!peer.is_loopback() || first == end) return HomeOf(peer.to_string());
    const std::string hosts(std::prev(end)->value());
    return HomeOf(std::string(Trim(std::string_view(hosts).substr(hosts.rfind(',') + 1))));
}

asio::awaitable<void> ServeConnection(Tcp::socket socket, Services services) {
    error_code isGone;
    const auto peer = socket.remote_endpoint(isGone).address();
    NetworkStream stream{beast::tcp_stream(std::move(socket))};
    beast::flat_buffer buffer;
    try {
        for (;;) {
            http::request_parser<http::string_body> parser;
            parser.body_limit(longestBody);
            stream.tcp.expires_after(patience);
            co_await http::async_read(stream, buffer, parser, asio::use_awaitable);
            auto request = parser.release();
            const auto host = HostOf(request, peer);
            co_await GoTo(services.game.get_executor());
            std::shared_ptr<Session> session;
            std::shared_ptr<const std::string> text;
            Response response;
            if (websocket::is_upgrade(request)) {
                const auto target = std::string_view(request.target().data(), request.target().size());
                session = SessionFor(target, host, services.handshakes);
            }
            if (!session) response = Answer(services.site, host, request, text);
            co_await GoTo(stream.get_executor());
            if (session) {
                const auto line = std::make_shared<Line>(stream, session->cipherKey);
                auto serving = ServeSocket(line, session, std::move(request), services);
                co_await std::move(serving);
                co_return;
            }
            stream.tcp.expires_after(patience + std::chrono::seconds(response.body().size() / slowestLine));
            co_await http::async_write(stream, response, asio::use_awaitable);
            if (!response.keep_alive()) break;
        }
    } catch (const boost::system::system_error&) {  // the client is gone, or sends what is no request
    }
}

asio::awaitable<void> Advance(GameServer& server) {
    asio::steady_timer timer(co_await asio::this_coro::executor);
    for (;;) {
        timer.expires_after(std::chrono::milliseconds(50));
        co_await timer.async_wait(asio::use_awaitable);
        server.Advance();
    }
}

asio::awaitable<void> Accept(Tcp::acceptor& acceptor, asio::thread_pool& lines, Services services) {
    asio::steady_timer pause(services.game);
    for (;;) {
        co_await pause.async_wait(asio::use_awaitable);
        try {
            const asio::any_io_executor strand = asio::make_strand(lines);
            auto socket = co_await acceptor.async_accept(strand, asio::use_awaitable);
            socket.set_option(Tcp::no_delay(true));
            socket.set_option(Tcp::socket::receive_buffer_size(longestMessage));  // a flood waits at home
            socket.set_option(UnsentLimit(longestMessage));  // what nobody reads is not copied to the system
            asio::co_spawn(strand, ServeConnection(std::move(socket), services), asio::detached);
        } catch (const boost::system::system_error& error) {
            if (error.code() == asio::error::operation_aborted) co_return;
            LogWarning(Join("a connection failed: ", error.code().message()));
            pause.expires_after(std::chrono::milliseconds(100));
        }
    }
}

}  // namespace

std::string HomeOf(const std::string& address) {
    constexpr int bitsOfAHome = 64;
    error_code isNone;
    const auto ip = asio::ip::make_address(address, isNone);
    if (isNone || ip.is_v4()) return address;
    const auto longer = ip.to_v6();
    if (longer.is_v4_mapped()) return asio::ip::make_address_v4(asio::ip::v4_mapped, longer).to_string();
    return asio::ip::network_v6(longer, bitsOfAHome).canonical().to_string();
}

Listener::Listener(const std::string& host, unsigned short port) : network_(std::make_unique<Network>()) {
    rlimit files{};  // as many connections as the system allows
    if (getrlimit(RLIMIT_NOFILE, &files) == 0) {
        files.rlim_cur = files.rlim_max;
        setrlimit(RLIMIT_NOFILE, &files);
    }
    auto& acceptor = network_->acceptor;
    const Tcp::endpoint place(asio::ip::make_address(host), port);
    acceptor.open(place.protocol());
    acceptor.set_option(Tcp::acceptor::reuse_address(true));
    acceptor.bind(place);
    acceptor.listen(4096);
}

Listener::~Listener() = default;

std::string Listener::Address() const {
    const auto place = network_->acceptor.local_endpoint();
    return Join(place.address().to_string(), ":", std::to_string(place.port()));
}

void Listener::Serve(WebSite& site, GameServer& server, Handshakes& handshakes) {
    auto& [lines, game, acceptor, signals] = *network_;
    signals.async_wait([this](error_code error, int) {
        if (!error) Stop();
    });
    asio::co_spawn(game, Accept(acceptor, lines, {game, site, server, handshakes}), asio::detached);
    asio::co_spawn(game, Advance(server), asio::detached);
    game.run();
    lines.stop();
    lines.join();
}

void Listener::Stop() { network_->game.stop(); }
