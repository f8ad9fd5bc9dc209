#pragma once

#include "game/data/protocol_enumerations.h"
#include "server/refusal.h"
#include "server/session.h"

class GameServer;
class Room;

/// Brings those together who search a match of the same mode, also into one that goes on. Whoever stays alone
/// gets bots, though not where teams fight for zones: bots do not take them.
class Matchmaker {
public:
    explicit Matchmaker(GameServer& server) : server_(server) {}

    /// Who leaves the mode to chance joins those who wait.
    void Search(const std::shared_ptr<Session>& session, GameMode wish);
    static void Stop(Session& session) { ++session.search; }

private:
    struct Seeker {
        std::shared_ptr<Session> session;
        int search;  // an older one does not count any more
        GameMode mode;
        bool takesAny;  // of the modes

        bool IsThere() const { return session->account.Id != 0 && session->search == search; }
    };

    /// None when there is no such match with a place left.
    std::shared_ptr<Room> FindMatch(const std::function<bool(GameMode)>& isWanted) const;
    /// Of whoever has waited longest, or of a match that goes on, and that is open to the player.
    GameMode WantedMode(const Session& session) const;
    /// Bots take the places of others once nobody else is likely to come.
    void AwaitOthers(const Seeker& seeker);
    /// He plays one match after the other, is between two of them, and may want the same mode.
    bool MayComeSoon(const Session& other, const Seeker& seeker) const;
    void Gather(GameMode mode);
    void GiveUp(const Seeker& seeker);
    void TellFailure(const std::shared_ptr<Session>& session, Reason reason);
    void StartMatch(GameMode mode, const std::vector<Seeker>& players);

    GameServer& server_;
    std::vector<Seeker> seekers_;  // in the order in which they came
};
