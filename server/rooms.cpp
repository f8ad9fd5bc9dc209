/*
 * Keeps two maps in step: rooms by their id, and the room of a player by his account. Enter and
 * Gather take a player out of his former room before they put him into the next. After a match of
 * friends, Close lists an empty room under the same id, and Await ends it if nobody has come. A
 * lost connection goes through Lose, which either frees the place in an open room or keeps it for
 * a running match.
 */
#include "server/rooms.h"

#include "engine/data/lookup.h"
#include "engine/data/random.h"
#include "rules/game_modes.h"
#include "server/match.h"

// Clients may still ask for a match from before this program was started.
Rooms::Rooms(GameServer& server) : server_(server), lastId_(Random::Between(1'000, 1'000'000)) {}

std::shared_ptr<Room> Rooms::Find(std::int64_t id) const { return Lookup(rooms_, id); }

std::shared_ptr<Room> Rooms::Of(std::int64_t account) const { return Lookup(byAccount_, account); }

std::shared_ptr<Room> Rooms::Open(GameMode mode, int map) {
    const int id = NextId();
    return rooms_[id] = std::make_shared<Room>(server_, id, mode, map);
}

void Rooms::Enter(const std::shared_ptr<Room>& room, const std::shared_ptr<Session>& session) {
    Leave(session->account.Id);
    // A search for a match that is still under way ends here, as it no longer has the newest
    // number.
    ++session->search;
    byAccount_[session->account.Id] = room;
    room->Enter(session);
    server_.RoomChanged(session);
}

void Rooms::Gather(const std::shared_ptr<Room>& room, const std::vector<std::shared_ptr<Session>>& sessions) {
    for (const auto& session : sessions) {
        Leave(session->account.Id);
        byAccount_[session->account.Id] = room;
    }
    room->Gather(sessions);
    for (const auto& session : sessions) server_.RoomChanged(session);
}

void Rooms::Close(const Room& room) {
    const auto sessions = room.Sessions();
    for (const auto& member : room.members) byAccount_.erase(member.account);
    const auto next = IsForFriends(room.record->GameMode) ? MakeNext(room) : nullptr;
    // The maps may hold the last pointers to the room, so the sessions and the next room are taken
    // from it before. Await comes after, since the next room has the same id and would be erased
    // here.
    rooms_.erase(room.record->TId);
    if (next) Await(next);
    for (const auto& session : sessions) server_.RoomChanged(session);
}

/// As the host has set it, and empty. Who was in it needs no password.
std::shared_ptr<Room> Rooms::MakeNext(const Room& room) {
    const auto& record = *room.record;
    const auto next =
        std::make_shared<Room>(server_, static_cast<int>(record.TId), record.GameMode, record.MId);
    next->record->Password = record.Password;
    next->formerHost = record.H;
    for (const auto& member : room.members) {
        next->invited.insert(member.account);
        next->teams[member.account] = member.player->TI;
    }
    return next;
}

void Rooms::Await(const std::shared_ptr<Room>& room) {
    constexpr double patience = 300;
    rooms_[room->record->TId] = room;
    // The weak pointer keeps the timer from holding on to a room that has ended meanwhile.
    server_.After(patience, [this, weak = std::weak_ptr(room)] {
        const auto waiting = weak.lock();
        if (waiting && waiting->members.empty()) rooms_.erase(waiting->record->TId);
    });
}

void Rooms::Leave(std::int64_t account) {
    const auto room = Of(account);
    if (!room) return;
    const auto* member = room->Find(account);
    // Copied before room->Leave removes the member that it is read from.
    const auto session = member ? member->session : nullptr;
    byAccount_.erase(account);
    room->Leave(account);
    if (room->match) room->match->Leave(account);
    if (room->members.empty()) rooms_.erase(room->record->TId);
    if (session) server_.RoomChanged(session);
}

void Rooms::LeaveForAWhile(std::int64_t account, const std::shared_ptr<Room>& room) {
    // Those who share a line lose it one after the other, and each is the host for a moment.
    if (room->IsHost(account) && room->formerHost.empty()) room->formerHost = room->record->H;
    // Read while he is still a member; the account must be in this room.
    const auto& player = *room->Find(account)->player;
    if (player.SR) room->ready.insert(account);
    room->teams[account] = player.TI;
    room->invited.insert(account);
    Leave(account);
    // Leave has just erased the empty room, so Await lists it again.
    if (room->members.empty()) Await(room);
}

void Rooms::AwaitReturn(const std::shared_ptr<Session>& session) {
    constexpr double patience = 30;
    // A request made in the meantime changes the count and shows that he is back.
    server_.After(patience, [this, session, requests = session->requests] {
        const bool isAway =
            session->requests == requests && server_.FindOnline(session->account.Id) == session;
        const auto room = isAway ? Of(session->account.Id) : nullptr;
        if (!room || !room->IsOpen()) return;
        if (room->members.size() == 1) return AwaitReturn(session);  // somebody may still come
        Lose(session);
        session->close();  // the game comes back by itself
    });
}

void Rooms::Lose(const std::shared_ptr<Session>& session) {
    const auto room = Of(session->account.Id);
    if (!room) return;
    if (room->IsOpen()) return LeaveForAWhile(session->account.Id, room);
    // By session, not by account: if he is already back with a new one, his place stays as it is.
    const auto isHis = [&](const auto& member) { return member.session == session; };
    const auto member = std::ranges::find_if(room->members, isHis);
    if (member != room->members.end()) member->session = nullptr;
}
