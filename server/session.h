#pragma once

#include <functional>

#include "server/account.h"

enum class ServerKind { Login, Game };

/// A client that is connected.
struct Session {
    ServerKind server;
    std::string device;
    std::string cipherKey;
    std::function<void(std::string frame)> send;
    std::function<void()> close;  // after what was sent has gone out

    std::string ticket;  // of the registered device; empty: there is none yet
    Account account;     // Id 0: not signed in
    int search = 0;      // for a match; a later search ends the ones before
};
