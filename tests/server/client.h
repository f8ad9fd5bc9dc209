/*
 * Talks to the server over real HTTP and WebSocket connections, one blocking call at a time.
 * ShakeHands fetches a token over HTTP, builds the key and posts the encrypted secret; Connect
 * then opens the WebSocket, whose frames Send and Receive encipher and decipher with that key.
 * SignIn runs this sequence twice, first against the login server to get credentials and then
 * against the game server to use them. A key must therefore exist before Send, and a socket before
 * any message.
 */
#pragma once

#include <gtest/gtest.h>

#include <boost/asio.hpp>
#include <boost/beast.hpp>
#include <map>

#include "engine/data/json.h"
#include "engine/data/text.h"
#include "game/common/cipher_utility.h"
#include "game/common/message_frame.h"
#include "game/data/account_records.h"
#include "game/data/network_key.h"

/// A client that waits for each answer.
class Client {
public:
    explicit Client(const std::string& address, std::string device = "device")
        : device(std::move(device)), address_(address) {}

    struct Page {
        int status;
        std::string body;
    };
    Page Get(const std::string& path) { return Ask(boost::beast::http::verb::get, path, ""); }
    Page Post(const std::string& path, const std::string& form) {
        return Ask(boost::beast::http::verb::post, path, form);
    }

    /// Agrees on a key.
    void ShakeHands() {
        const auto first = FromJson<Respond1>(Get("/config/get_config/" + device + "/token").body);
        ASSERT_EQ(first.EC, 0);
        // The key joins three parts in a fixed order: with SR "abc" it is "tokenabcsecret". Later
        // frames can be read only if the server arrives at the same text.
        key = "token" + first.SR + "secret";
        std::string secret;
        // In a form body a plus stands for a space, and an equals sign parts name from value, so
        // "a+b=" has to travel as "a%2Bb%3D".
        for (const char letter : CipherUtility::RsaEncrypt(first.PK, "secret"))
            secret += letter == '+' ? "%2B" : letter == '=' ? "%3D" : std::string(1, letter);
        ASSERT_EQ(FromJson<Respond>(Post("/config/connect", "device=" + device + "&ps=" + secret).body).EC,
                  0);
    }

    void Connect(const std::string& server) {
        // A WebSocket stream is not used again after it has closed, so each call makes a new one.
        // The assignment destroys the former stream and drops its connection.
        socket_ = std::make_unique<Socket>(io_);
        boost::beast::get_lowest_layer(*socket_).connect(Place());
        // WebSocket text messages must be valid UTF-8, which SendBytes does not promise; binary
        // ones may hold any bytes.
        socket_->binary(true);
        socket_->handshake(address_, "/" + server + "/" + device);
    }

    void SendBytes(const std::string& bytes) { socket_->write(boost::asio::buffer(bytes)); }
    void Send(int messageKey, const std::string& text = "") {
        SendBytes(MessageFrame{messageKey, text}.Encipher(key));
    }
    /// The next message; key -1 when the server has closed the connection.
    MessageFrame Receive() {
        boost::beast::flat_buffer buffer;
        boost::system::error_code error;
        socket_->read(buffer, error);
        // Any read error ends here, not just an orderly close, so callers cannot tell the two
        // apart.
        if (error) return {.key = -1};
        return MessageFrame::Decipher(boost::beast::buffers_to_string(buffer.data()), key);
    }

    // Sends, then reads until a frame with the same key arrives. Frames with other keys are kept
    // in pushes in their order of arrival. There is no time limit: without an answer or a lost
    // connection the loop keeps waiting.
    template <class Reply = Respond>
    Reply Ask(int messageKey, const std::string& text = "") {
        Send(messageKey, text);
        for (;;) {
            const auto message = Receive();
            if (message.key == messageKey) return FromJson<Reply>(message.text);
            if (message.key < 0) throw std::runtime_error("the server has closed the connection");
            pushes.push_back(message);
        }
    }
    template <class Reply = Respond, class Request>
    Reply Ask(int messageKey, const Request& request) {
        return Ask<Reply>(messageKey, ToJson(request, JsonForm::Full));
    }

    /// All the way into the game as a guest.
    Respond6 SignIn() {
        ShakeHands();
        Connect("login");
        Ask<Respond3>(NetworkKey::DeviceSession, Request0{.DID = device});
        credentials = Ask<Respond5>(NetworkKey::LoginGuest, Request1{.PID = "guest of " + device});
        return SignInAgain();
    }
    // Skips the login server and reuses the credentials of an earlier SignIn. The new handshake
    // replaces key, and Connect replaces the socket.
    Respond6 SignInAgain() {
        ShakeHands();
        Connect("game");
        const auto session = Ask<Respond3>(NetworkKey::DeviceSession, Request0{.DID = device});
        return Ask<Respond6>(NetworkKey::Login,
                             Request50{.Ss = session.Ss, .Un = credentials.Un, .Pw = credentials.Pw});
    }
    Respond18 CreateCharacter(const std::string& name, std::uint8_t classId = 1) {
        // Looks go up in steps of two for each class: class 1 gets 100001, class 3 gets 100005.
        return Ask<Respond18>(NetworkKey::CreateCharacter,
                              Request14{.CID = classId, .N = name, .AID = 100001 + 2 * (classId - 1)});
    }

    std::string device, key;
    Respond5 credentials;
    std::vector<MessageFrame> pushes;  // that came while an answer was awaited

private:
    using Socket = boost::beast::websocket::stream<boost::beast::tcp_stream>;

    // Splits at the first colon and resolves no host names, so address_ has to be a numeric IPv4
    // address, a colon and a port.
    boost::asio::ip::tcp::endpoint Place() const {
        const auto colon = address_.find(':');
        return {boost::asio::ip::make_address(address_.substr(0, colon)),
                static_cast<unsigned short>(std::stoi(address_.substr(colon + 1)))};
    }

    Page Ask(boost::beast::http::verb method, const std::string& path, const std::string& form) {
        namespace http = boost::beast::http;
        boost::beast::tcp_stream stream(io_);
        stream.connect(Place());
        http::request<http::string_body> request(method, path, 11);
        request.set(http::field::host, address_);
        request.body() = form;
        // Sets Content-Length from the body, so it has to follow the assignment of the body.
        request.prepare_payload();
        http::write(stream, request);
        boost::beast::flat_buffer buffer;
        http::response<http::string_body> response;
        http::read(stream, buffer, response);
        return {static_cast<int>(response.result_int()), response.body()};
    }

    const std::string address_;
    // Declared before socket_ because members are destroyed in reverse order, and the stream must
    // go before the context it uses.
    boost::asio::io_context io_;
    std::unique_ptr<Socket> socket_;
};
