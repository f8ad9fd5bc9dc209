/*
 * Plays a whole player's side of the protocol for tests, with calls that block although the
 * websocket beneath is asynchronous. Each blocking call starts an operation whose handler sets a
 * flag, and Await runs the io_context until that flag is set. A session starts with ShakeHands
 * over HTTP, which settles the key, and then Connect, which opens a websocket for one server and
 * the device. Send and Receive use that key for every message, so ShakeHands has to come before
 * them. At most one read is under way at a time, and its state in Network is shared by HasMessage,
 * ReceiveBytes and Connect.
 */
#include "tests/client.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>

#include "engine/data/text.h"
#include "game/common/cipher_utility.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using Tcp = asio::ip::tcp;

struct Client::Network {
    explicit Network(const std::string& address) : address(address) {}

    Tcp::socket Connection() {
        const auto colon = address.find(':');
        Tcp::socket connection(io);
        connection.connect({asio::ip::make_address(address.substr(0, colon)),
                            static_cast<unsigned short>(std::stoi(address.substr(colon + 1)))});
        // Who floods the server waits for the next message, not for megabytes that the system keeps.
        connection.set_option(Tcp::socket::send_buffer_size(64 << 10));
        return connection;
    }

    // Opens a connection of its own for each request and drops it on return, so pages share
    // nothing with the websocket. Failures to connect, write or read are thrown.
    Page Ask(http::verb method, const std::string& path, const std::string& form) {
        auto connection = Connection();
        http::request<http::string_body> request(method, path, 11);
        request.set(http::field::host, address);
        request.body() = form;
        request.prepare_payload();
        http::write(connection, request);
        beast::flat_buffer buffer;
        http::response<http::string_body> response;
        http::read(connection, buffer, response);
        return {static_cast<int>(response.result_int()), response.body()};
    }

    /// A peer that says nothing for so long is a fault, not a reason to wait for ever.
    void Await(const bool& isDone) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        while (!isDone) {
            // An io_context that has run out of work stays stopped and would return 0 at once,
            // which would look like the timeout.
            io.restart();
            if (io.run_one_until(end) == 0) throw std::runtime_error("no answer within a minute");
        }
    }

    void BeginToRead() {
        // A websocket stream allows one read at a time. The flag stays set after the message has
        // come, until ReceiveBytes takes it, so asking HasMessage twice loses nothing.
        if (std::exchange(isReading, true)) return;
        hasMessage = false;
        socket->async_read(message, [this](beast::error_code error, std::size_t) {
            hasMessage = true;
            // An empty message is how ReceiveBytes reports a closed connection, so half a message
            // must not remain.
            if (error) message.clear();
        });
    }

    const std::string address;
    // Declared before the socket so that it is destroyed after it: a socket must not outlive its
    // io_context.
    asio::io_context io;
    std::unique_ptr<beast::websocket::stream<Tcp::socket>> socket;
    beast::flat_buffer message;
    bool isReading = false, hasMessage = false;
};

Client::Client(const std::string& address, std::string device)
    : device(std::move(device)), network_(std::make_unique<Network>(address)) {}
// Stands here because unique_ptr needs the complete Network to delete it.
Client::~Client() = default;

Client::Page Client::Get(const std::string& path) { return network_->Ask(http::verb::get, path, ""); }
Client::Page Client::Post(const std::string& path, const std::string& form) {
    return network_->Ask(http::verb::post, path, form);
}

void Client::ShakeHands() {
    const auto first = FromJson<HandshakeReply>(Get("/config/get_config/" + device + "/token").body);
    ASSERT_EQ(first.EC, 0);
    key = "token" + first.SR + "secret";
    std::string secret;
    // In a form a bare + is read as a space and = parts a name from its value, so "a+b=" goes out
    // as "a%2Bb%3D".
    for (const char letter : CipherUtility::RsaEncrypt(first.PK, "secret"))
        secret += letter == '+' ? "%2B" : letter == '=' ? "%3D" : std::string(1, letter);
    ASSERT_EQ(FromJson<Respond>(Post("/config/connect", "device=" + device + "&ps=" + secret).body).EC, 0);
}

void Client::Connect(const std::string& server) {
    auto& socket = network_->socket;
    if (socket) {
        socket->next_layer().close();
        // The handler of the pending read still writes to the message and the flags. Closing makes
        // it finish with an error, and it has to run before they are reset for the new socket.
        if (network_->isReading) network_->Await(network_->hasMessage);
        network_->message.clear();
        network_->isReading = false;
    }
    socket = std::make_unique<beast::websocket::stream<Tcp::socket>>(network_->Connection());
    socket->binary(true);
    socket->handshake(network_->address, Join("/", server, "/", device));
}

void Client::SendBytes(const std::string& bytes) {
    bool isSent = false;
    network_->socket->async_write(asio::buffer(bytes),
                                  [&](beast::error_code, std::size_t) { isSent = true; });
    // The write refers to the caller's bytes and to the local flag, so both must live until it has
    // finished.
    network_->Await(isSent);
}

bool Client::HasMessage() {
    network_->BeginToRead();
    network_->io.restart();
    // Runs just the handlers that are ready and does not wait. A closed connection counts as a
    // message too, an empty one.
    network_->io.poll();
    return network_->hasMessage;
}

std::string Client::ReceiveBytes() {
    network_->BeginToRead();
    network_->Await(network_->hasMessage);
    network_->isReading = false;
    const auto bytes = beast::buffers_to_string(network_->message.data());
    network_->message.clear();
    return bytes;
}

MessageFrame Client::Receive() {
    const auto bytes = ReceiveBytes();
    return bytes.empty() ? MessageFrame{.key = -1} : MessageFrame::Decipher(bytes, key);
}

std::string Client::ReplyTo(int messageKey, const std::string& text) {
    Send(messageKey, text);
    for (;;) {
        const auto message = Receive();
        // An answer is known by its key alone; whatever comes before it is kept in pushes, in
        // order.
        if (message.key == messageKey) return message.text;
        if (message.key < 0) throw std::runtime_error("the server has closed the connection");
        pushes.push_back(message);
    }
}

LoginReply Client::SignIn() {
    ShakeHands();
    Connect("login");
    Ask<DeviceSessionReply>(NetworkKey::DeviceSession, DeviceSessionRequest{.DID = device});
    // Kept in the client, so that SignInAgain can later be called alone to come back as the same
    // guest.
    credentials = Ask<SignInReply>(NetworkKey::LoginGuest, SignInRequest{.PID = "guest of " + device});
    return SignInAgain();
}

LoginReply Client::SignInAgain() {
    // Replaces the key, so the messages to the game server are enciphered with another handshake's
    // key than those to the login server.
    ShakeHands();
    Connect("game");
    const auto session =
        Ask<DeviceSessionReply>(NetworkKey::DeviceSession, DeviceSessionRequest{.DID = device});
    return Ask<LoginReply>(NetworkKey::Login,
                           LoginRequest{.Ss = session.Ss, .Un = credentials.Un, .Pw = credentials.Pw});
}

CreateCharacterReply Client::CreateCharacter(const std::string& name, std::uint8_t classId) {
    // The last number follows from the class: 100001 for class 1, 100003 for class 2, 100005 for
    // class 3.
    return Ask<CreateCharacterReply>(
        NetworkKey::CreateCharacter,
        CreateCharacterRequest{.CID = classId, .N = name, .AID = 100001 + 2 * (classId - 1)});
}
