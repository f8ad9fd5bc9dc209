#pragma once

#include "game/common/message_frame.h"
#include "server/money_book.h"
#include "server/refusal.h"
#include "server/session.h"

class GameServer;

/// A request that is being answered. What it does to the account lasts only when it is not refused.
struct Visit {
    /// The one that is played; refuses when there is none.
    Character& PlayedCharacter();
    const Character& PlayedCharacter() const { return const_cast<Visit*>(this)->PlayedCharacter(); }

    void Open(Account opened) {
        account = std::move(opened);
        purses = MoneyBook::PursesOf(account);
    }

    GameServer& server;
    const std::shared_ptr<Session>& session;
    Account account;

    // For the book of money
    MoneyBook::Purses purses;  // as they were before
    std::string why;           // they change, where the request does not say it

    /// What happens once the reply has gone out; not when the request is refused.
    mutable std::vector<std::function<void()>> afterwards;
};
