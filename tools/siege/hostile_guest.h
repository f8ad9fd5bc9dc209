#pragma once

#include <random>

#include "tests/client.h"

/// Does at any moment whatever a client can do, and much that none should.
class HostileGuest {
public:
    HostileGuest(const std::string& address, int number);

    /// Does one thing more. Returns how many messages that took.
    int Act();

private:
    struct Template {
        int key;
        std::string text;  // with the values that nobody has set
    };
    template <class Request, class Reply>
    void Know(MessageKey<Request, Reply> key);
    void KnowAllRequests();

    // What a player does on his way, at the wrong moment
    void Search();
    void EnterRoom();
    void ReportMatch();
    void BeginAnewWithAHero();
    void DeleteAccount();
    // What none does
    void SignInTwice();
    void HangUp();
    void SendNonsense();
    int SendRequests();

    int Below(int end) { return std::uniform_int_distribution(0, end - 1)(chance_); }
    template <class List>
    const auto& OneOf(const List& list) {
        return list[Below(static_cast<int>(std::size(list)))];
    }
    /// The text with other values: such as replies have had, and such as nobody expects.
    std::string Filled(const std::string& text);
    std::string Number();
    std::string Text();
    void Remember(const std::string& reply);
    void SignIn();

    const std::string address_;
    std::string name_;
    std::mt19937 chance_;
    Client client_, second_;
    std::vector<Template> requests_;
    std::vector<std::string> numbers_, texts_;  // out of replies
};
