// The way into matches, and out of them before their end.

#include "engine/data/text.h"
#include "game/common/common_utils.h"
#include "game/data/character_records.h"
#include "game/data/match_records.h"
#include "game/data/room_records.h"
#include "rules/equipment.h"
#include "rules/game_modes.h"
#include "server/goods.h"
#include "server/match.h"
#include "server/match_results.h"
#include "server/match_start.h"
#include "server/presence.h"
#include "server/replies.h"
#include "server/tables.h"

namespace {

// All checks come before the first change, so a refused search leaves the account's last match as
// it was. The reply is empty; what comes of the search is pushed to the session later.
Respond Search(Visit& visit, const AutoMatchRequest& request) {
    using enum GameMode;
    auto mode = ValueNamed<GameMode>(request.GameID);
    if (!mode || IsForFriends(*mode)) throw Refusal(Reason::BadRequest);
    if (*mode == PRACTICE) mode = TEAM_DEATH;
    if (visit.account.PenanceEnd > visit.server.Now()) throw Refusal(Reason::Penance);
    if (!HasWeapon(visit.PlayedCharacter())) throw Refusal(Reason::NoWeapon);
    // RoomOf falls back on this record. Left in place, it would still show the player in his old
    // match while he searches.
    visit.account.Match = {};
    visit.afterwards.push_back([&server = visit.server, session = visit.session, mode = *mode] {
        const auto room = server.rooms.Of(session->account.Id);
        // A room that is still open is simply left. Otherwise the pushed record carries the room's
        // TId, which Rejoin later compares with the one the client sends.
        if (!room || room->IsOpen()) {
            server.rooms.Leave(session->account.Id);
            return server.matchmaker.Search(session, mode);
        }
        // His last match still runs; the client asks to come back.
        RoomRecord running;
        running.EC = static_cast<std::int16_t>(Reason::InMatch);
        running.TId = room->record->TId;
        server.Push(session, NetworkKey::Room, running);
    });
    return {};
}

Respond StopSearch(const Visit& visit) {
    // This only raises the search number. The entry in the queue becomes stale and is swept out by
    // the next Gather.
    Matchmaker::Stop(*visit.session);
    return {};
}

/// Penalties grow with each match of the day that is left.
void Punish(Visit& visit, int& count, const std::vector<int>& minutes) {
    // Without a table there is no penance, and size() - 1 below would wrap round to a huge number.
    if (minutes.empty()) return;
    // The old count picks the entry, and the last one holds for all further matches: with {5, 10,
    // 30} the first costs 5 minutes, the second 10, the third and later ones 30.
    const auto place = std::min<std::size_t>(count++, minutes.size() - 1);
    visit.account.PenanceEnd = visit.server.Now() + TimeSpan::FromSeconds(minutes[place] * 60);
}

/// The time of a match against bots is up.
bool IsOver(const Visit& visit, const RunningMatch& match) {
    // Callers must make sure that match.Room is set. At the exact last moment the match still
    // counts as running.
    return visit.server.Now() > match.Start + TimeSpan::FromSeconds(match.Room->TM);
}

/// The room of a match that goes on without the player; none when it is not on.
Shared<RoomRecord> RoomLeft(const Visit& visit, const RunningMatch& left) {
    // A shared room decides alone: if it is not playing, the answer is none, whatever the
    // account's own record says.
    if (const auto room = visit.server.rooms.Of(visit.account.Id))
        return room->record->S == RoomState::Playing ? room->record : nullptr;
    // Before its start a match against bots is not on yet, so leaving during the countdown costs
    // nothing.
    const bool isOn = left.Room && visit.server.Now() >= left.Start && !IsOver(visit, left);
    return isOn ? left.Room : nullptr;
}

/// Whether those have gone against whom he plays.
bool IsAlone(const Visit& visit) {
    const auto room = visit.server.rooms.Of(visit.account.Id);
    // The fighter is null without a room or a match, which is why the line below may use
    // room->match once it has checked him.
    const auto* fighter = room && room->match ? room->match->Find(visit.account.Id) : nullptr;
    return fighter && room->match->HasLostEnemies(fighter->Team());
}

/// Who leaves a match has used his equipment, and must wait for the next one. Friends who practise may come
/// and go, and nobody has to stay alone.
void EndEarly(Visit& visit, const RoomRecord& room, std::int16_t why) {
    // Any other reason for leaving costs neither wear nor penance.
    if (why != LeaveRoomRequest::LeaveRoomType_PlayerLeave && why != LeaveRoomRequest::LeaveRoomType_KickAfk)
        return;
    // Wear comes before the exceptions below, which spare a player only the penance.
    WearDown(visit.PlayedCharacter());
    if (IsForFriends(room.GameMode) || IsAlone(visit)) return;
    auto& account = visit.account;
    why == LeaveRoomRequest::LeaveRoomType_PlayerLeave
        ? Punish(visit, account.MatchesLeft, GameData::PenanceUserLeaveRoom)
        : Punish(visit, account.MatchesIdled, GameData::PenanceUserAfk);
}

/// Of a match against bots the server knows only what its player says.
void UseUpCarried(Character& character, const OrderedMap<int, int>& used) {
    for (const auto& [kind, units] : used) {
        const auto* item = FindItem(kind);
        // The numbers come from the client, so a kind must exist, be one that is used in matches,
        // and count at least one unit. A single bad entry refuses the whole request.
        if (!item || !IsUsedInMatches(*item) || units < 1) throw Refusal(Reason::BadRequest);
        UseUp(character, kind, units);
    }
}

Respond LeaveRoom(Visit& visit, const LeaveRoomRequest& request) {
    Matchmaker::Stop(*visit.session);
    // The record is taken out of the account here, so the helpers below get it as a parameter.
    // RoomOf no longer finds it from this point on.
    const auto match = std::exchange(visit.account.Match, {});
    if (match.Room) UseUpCarried(visit.PlayedCharacter(), request.U);
    // RoomLeft and IsAlone look the player up in his shared room. That works only because he
    // leaves it afterwards, not here.
    if (const auto room = RoomLeft(visit, match)) EndEarly(visit, *room, request.L);
    visit.afterwards.push_back(
        [&rooms = visit.server.rooms, account = visit.account.Id] { rooms.Leave(account); });
    Respond reply;
    // He declines to come back to a match that has ended without him. One against bots is still to be paid.
    const bool isOver = !visit.server.rooms.Of(visit.account.Id) && (!match.Room || IsOver(visit, match));
    // Only a player who leaves by his own choice gets the record back along with NoRoom. For other
    // reasons it stays cleared and the reply carries no error.
    if (isOver && request.L == LeaveRoomRequest::LeaveRoomType_PlayerLeave) {
        visit.account.Match = match;
        reply.EC = static_cast<std::int16_t>(Reason::NoRoom);
    }
    return reply;
}

PenanceReply TellPenance(const Visit& visit) {
    PenanceReply reply;
    // TPA keeps its default when no penance is running.
    if (visit.account.PenanceEnd > visit.server.Now()) reply.TPA = visit.account.PenanceEnd.ToIso();
    return reply;
}

// The local pointer ends with this call, so the reference is good only as long as the room or the
// account's match still holds the record.
const RoomRecord& OwnRoom(const Visit& visit) {
    const auto room = RoomOf(visit.server, visit.account);
    if (!room) throw Refusal(Reason::NoRoom);
    return *room;
}

const RoomPlayerRecord& OwnPlayer(const Visit& visit, const RoomRecord& room) {
    const auto isOwn = [&](const auto& player) {
        // Any hero of the account will do, not just the current one, because the room knows its
        // players by name.
        return std::ranges::count(visit.account.Characters, player->N, &Character::Name) > 0;
    };
    const auto player = std::ranges::find_if(room.P, isOwn);
    if (player == room.P.end()) throw Refusal(Reason::NoRoom);
    return **player;
}

PlayerInfoReply TellPlayer(const Visit& visit, const PlayerInfoRequest& request) {
    // Only the player's own room is searched. Somebody in another room is as unknown here as a
    // name that does not exist.
    for (const auto& player : OwnRoom(visit).P) {
        if (player->N == request.N) return {.P = player};
    }
    throw Refusal(Reason::UnknownPlayer);
}

/// Where the player begins, or how he stands in a match that runs.
SpawnInfoReply TellSpawn(const Visit& visit) {
    const auto& room = OwnRoom(visit);
    const auto& player = OwnPlayer(visit, room);
    const auto shared = visit.server.rooms.Of(visit.account.Id);
    SpawnInfoReply reply;
    // A shared match knows the present state of its fighters. Before it exists, and in matches
    // against bots, the answer is the start place from the room record.
    if (shared && shared->match) {
        reply = shared->match->StateOf(visit.account.Id);
    } else {
        Vec3 place;
        const auto text = PlaceOf(room, player);
        // Only the part before '&' is a position: "1/2/3&4" is read as "1/2/3". Without '&' find
        // gives npos, and substr then takes the whole text.
        ReadPlace(std::string_view(text).substr(0, text.find('&')), place);
        reply.HP = player.HP;
        reply.SP = {place.x, place.y, place.z};
    }
    reply.TS = room.T;
    reply.TId = static_cast<int>(room.TId);
    reply.TM = room.TM;
    reply.MId = room.MId;
    return reply;
}

MatchStateReply TellMatch(const Visit& visit) {
    const auto room = visit.server.rooms.Of(visit.account.Id);
    // Matches against bots have no shared room, so they end up here too.
    if (!room || !room->match) throw Refusal(Reason::NotInMatch);
    return room->match->State();
}

Respond Rejoin(Visit& visit, const EnterRoomRequest& request) {
    const auto& own = OwnRoom(visit);
    // The client must name the very room it belongs to, and an idle room has no match to come back
    // to.
    if (own.TId != request.TId || own.S == RoomState::Idle) throw Refusal(Reason::NoRoom);
    visit.afterwards.push_back([&server = visit.server, session = visit.session] {
        if (const auto shared = server.rooms.Of(session->account.Id)) return shared->Return(session);
        // OwnRoom has thrown unless there was a shared room or a running match in the account.
        // Without the first, the record must therefore come from the second.
        const auto room = Share(*session->account.Match.Room);
        room->S = RoomState::Playing;
        // The first player in the record of a match against bots is taken to be the one who
        // returns.
        TellRoomAndStart(server, session, *room, *room->P.at(0));
    });
    return {};
}

Respond BeIdle(const Visit& visit) {
    visit.afterwards.push_back(
        [&rooms = visit.server.rooms, session = visit.session] { rooms.AwaitReturn(session); });
    return {};
}

// Nothing changes on the server; the client just gets an empty reply.
Respond Acknowledge(const Visit&) { return {}; }

}  // namespace

// Ties each key to its handler. Handlers may leave out the request when they need nothing from it,
// and those that change the account take a Visit that is not const.
void AddMatchRequests(RequestTable& requests) {
    requests.Add(NetworkKey::AutoMatch, Search);
    requests.Add(NetworkKey::StopMatching, StopSearch);
    requests.Add(NetworkKey::LeaveRoom, LeaveRoom);
    requests.Add(NetworkKey::Penance, TellPenance);
    requests.Add(NetworkKey::PlayerInfo, TellPlayer);
    requests.Add(NetworkKey::SpawnInfo, TellSpawn);
    requests.Add(NetworkKey::MatchState, TellMatch);
    requests.Add(NetworkKey::EnterRoom, Rejoin);
    requests.Add(NetworkKey::PlayerIdle, BeIdle);
    requests.Add(NetworkKey::CloseMatch, Acknowledge);
}
