#pragma once

#include <map>

#include "server/room.h"

/// The rooms of people. Everybody is in one at most.
class Rooms {
public:
    explicit Rooms(GameServer& server);

    /// For a room or a match; no other that runs has it.
    int NextId() { return ++lastId_; }

    /// None when there is no such room.
    std::shared_ptr<Room> Find(std::int64_t id) const;
    /// The one that a player is in.
    std::shared_ptr<Room> Of(std::int64_t account) const;
    const std::map<std::int64_t, std::shared_ptr<Room>>& All() const { return rooms_; }

    std::shared_ptr<Room> Open(GameMode mode, int map);
    void Enter(const std::shared_ptr<Room>& room, const std::shared_ptr<Session>& session);
    void Gather(const std::shared_ptr<Room>& room, const std::vector<std::shared_ptr<Session>>& sessions);
    /// The room ends with its last member.
    void Leave(std::int64_t account);
    /// Its match is over. Friends can come back to theirs for a while.
    void Close(const Room& room);
    /// His connection has ended. A match keeps his place; to a room he can come back as who he was.
    void Lose(const std::shared_ptr<Session>& session);
    /// His game is in the background. Friends who wait in a room go on without him after a while, as if he
    /// had lost his connection.
    void AwaitReturn(const std::shared_ptr<Session>& session);

private:
    std::shared_ptr<Room> MakeNext(const Room& room);
    void Await(const std::shared_ptr<Room>& room);
    void LeaveForAWhile(std::int64_t account, const std::shared_ptr<Room>& room);

    GameServer& server_;
    int lastId_;
    std::map<std::int64_t, std::shared_ptr<Room>> rooms_;
    std::unordered_map<std::int64_t, std::shared_ptr<Room>> byAccount_;
};
