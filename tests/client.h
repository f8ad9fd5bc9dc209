#pragma once

#include <gtest/gtest.h>

#include <memory>

#include "engine/data/json.h"
#include "game/common/message_frame.h"
#include "game/data/character_records.h"
#include "game/data/sign_in_records.h"

/// A client that waits for each answer.
class Client {
public:
    explicit Client(const std::string& address, std::string device = "device");
    ~Client();

    struct Page {
        int status;
        std::string body;
    };
    Page Get(const std::string& path);
    Page Post(const std::string& path, const std::string& form);

    /// Agrees on a key.
    void ShakeHands();
    void Connect(const std::string& server);

    /// A server that refuses the bytes may be gone before it has them all; Receive tells.
    void SendBytes(const std::string& bytes);
    void Send(int messageKey, const std::string& text = "") {
        SendBytes(MessageFrame{messageKey, text}.Encipher(key));
    }
    bool HasMessage();
    /// The next message as it came; empty when the server has closed the connection.
    std::string ReceiveBytes();
    /// The next message; key -1 when the server has closed the connection.
    MessageFrame Receive();

    template <class Reply = Respond>
    Reply Ask(int messageKey, const std::string& text = "") {
        return FromJson<Reply>(ReplyTo(messageKey, text));
    }
    template <class Reply = Respond, class Request>
    Reply Ask(int messageKey, const Request& request) {
        return Ask<Reply>(messageKey, ToJson(request, JsonForm::Full));
    }

    /// All the way into the game as a guest.
    LoginReply SignIn();
    LoginReply SignInAgain();
    CreateCharacterReply CreateCharacter(const std::string& name, std::uint8_t classId = 1);

    std::string device, key;
    SignInReply credentials;
    std::vector<MessageFrame> pushes;  // that came while an answer was awaited

private:
    std::string ReplyTo(int messageKey, const std::string& text);

    struct Network;
    const std::unique_ptr<Network> network_;
};
