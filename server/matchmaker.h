#pragma once

#include "game/data/protocol_enumerations.h"
#include "server/session.h"

class GameServer;

/// Brings those together who search a match of the same mode. Whoever stays alone gets bots, though not where
/// teams fight for zones: bots do not take them.
class Matchmaker {
public:
    explicit Matchmaker(GameServer& server) : server_(server) {}

    void Search(const std::shared_ptr<Session>& session, GameMode mode);
    static void Stop(Session& session) { ++session.search; }

private:
    struct Seeker {
        std::shared_ptr<Session> session;
        int search;  // an older one does not count any more
        GameMode mode;

        bool IsThere() const { return session->account.Id != 0 && session->search == search; }
    };

    void Gather(GameMode mode);
    void GiveUp(const Seeker& seeker);
    void StartMatch(GameMode mode, const std::vector<Seeker>& players);

    GameServer& server_;
    std::vector<Seeker> seekers_;  // in the order in which they came
};
