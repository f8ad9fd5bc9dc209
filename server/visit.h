#pragma once

#include "game/common/message_frame.h"
#include "server/refusal.h"
#include "server/session.h"

class GameServer;

/// A request that is being answered. What it does to the account lasts only when it is not refused.
struct Visit {
    /// The one that is played; refuses when there is none.
    Character& PlayedCharacter();
    const Character& PlayedCharacter() const { return const_cast<Visit*>(this)->PlayedCharacter(); }

    GameServer& server;
    const std::shared_ptr<Session>& session;
    Account account;

    /// What happens once the reply has gone out; not when the request is refused.
    mutable std::vector<std::function<void()>> afterwards;
};
