#pragma once

#include <map>
#include <set>

#include "game/data/room_records.h"
#include "server/session.h"

class GameServer;
class Match;

/// People who play together: they come, choose their teams and leave. What clients must hear of it is told
/// here.
class Room : public std::enable_shared_from_this<Room> {
public:
    struct Member {
        std::int64_t account = 0;
        std::shared_ptr<Session> session;  // none while the connection is lost
        Shared<RoomPlayerRecord> player;   // as the others see him
    };

    Room(GameServer& server, int id, GameMode mode, int map);

    bool IsFull() const;
    bool IsFull(int team) const;
    bool IsHost(std::int64_t account) const;
    /// Before its match it can be left and entered freely.
    bool IsOpen() const { return record->S == RoomState::Idle; }
    /// None when there is no such member.
    const Member* Find(std::int64_t account) const;
    const Member* Find(const std::string& name) const;
    /// Those who can be reached.
    std::vector<std::shared_ptr<Session>> Sessions() const;

    /// Whether its match goes on and has a place for somebody who searches one.
    bool TakesSearchers() const;

    void Enter(const std::shared_ptr<Session>& session);
    /// All at once, with teams; their match begins.
    void Gather(const std::vector<std::shared_ptr<Session>>& sessions);
    void Leave(std::int64_t account);
    void ChangeTeam(std::int64_t account, int team);
    void SetReady(std::int64_t account);
    void SetHost(const std::string& name);
    void Change(GameMode mode, int map, const std::string& password);
    void StartMatch();
    /// Ends the room and its match without a result.
    void Cancel();
    /// Leads a member back into the match, whose connection was lost or who has stayed behind.
    void Return(const std::shared_ptr<Session>& session);

    const Shared<RoomRecord> record = Share<RoomRecord>();  // as its members know it
    std::vector<Member> members;                            // in the order of its players
    std::shared_ptr<Match> match;                           // none before it
    std::set<std::int64_t> invited;                         // accounts that need no password
    std::string formerHost;                                 // is it again when he comes back
    std::set<std::int64_t> ready;                           // the same for accounts whose connection was lost
    std::map<std::int64_t, int> teams;                      // of accounts that may come back

private:
    void SetMode(GameMode mode, int map);
    const Shared<RoomPlayerRecord>& Seat(const std::shared_ptr<Session>& session);
    void MakeMatch();

    GameServer& server_;
};
