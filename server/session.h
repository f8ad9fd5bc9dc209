#pragma once

#include <functional>

#include "game/common/message_frame.h"
#include "game/data/social_records.h"
#include "server/account.h"

enum class ServerKind { Login, Game };

/// So many turns a second, and some at once for who has waited.
struct Turns {
    double Count(DateTime now, double perSecond, double atOnce) {
        const auto waited = std::max((now - last).TotalSeconds(), 0.0);  // clocks are set back
        last = now;
        return left = std::min(left + waited * perSecond, atOnce);
    }
    bool Take(DateTime now, double perSecond, double atOnce) {
        if (Count(now, perSecond, atOnce) < 1) return false;
        --left;
        return true;
    }

    double left = 0;
    DateTime last;
};

/// What the server says to clients.
struct ServerMessage : MessageFrame {
    std::int64_t mover = 0;   // whose movement it tells; 0: nobody's
    bool isFleeting = false;  // his next one says all that counts
};

/// A client that is connected.
struct Session {
    ServerKind server;
    std::string host;  // its machine, as HomeOf has it
    std::string device;
    std::string cipherKey;
    std::function<void(const std::shared_ptr<const ServerMessage>&)> send;
    std::function<void()> close;  // after what was sent has gone out

    std::string ticket;           // of the registered device; empty: there is none yet
    Account account;              // Id 0: not signed in
    std::int64_t newestMail = 0;  // that the client has seen
    int requests = 0;             // that he has made
    int search = 0;               // for a match; a later search ends the ones before
    DateTime lastSearch;
    GameMode lastWish = GameMode::RANDOM;

    // What others see of the player, and what they were told last
    ::Availability availability = ::Availability::Online;
    std::string toldPresence;
    Turns presences;
    bool tellsPresenceLater = false;

    struct Channel {
        std::string conversation;
        ChatCapability capability = {};
    };
    std::map<std::string, Channel> channels;  // of the chat, by the names that the player uses
    Turns messages;                           // that he may write
    Turns deeds;                              // that he may do in a match
    Turns friendRequests;
    std::map<std::int64_t, Turns> invitations;  // into his rooms, by the friend's account
};
