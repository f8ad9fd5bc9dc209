/*
 * Fixes when a match begins and tells the clients about it. The flow runs through the room record:
 * SetStart writes the time there, and TellStart later derives the countdown from it, so the time
 * must be set before anyone is told. PlaceOf works out each start from the order of the players in
 * the record, with nothing stored.
 */
#include "server/match_start.h"

#include "engine/data/text.h"
#include "game/data/match_records.h"
#include "game/data/room_records.h"
#include "server/map_places.h"
#include "server/tables.h"

std::int64_t UnixMilliseconds(DateTime moment) {
    return (moment - DateTime(1970, 1, 1)).Microseconds() / 1000;
}

// The numbers are written one by one, so "1/2/x" returns false with x and y already changed.
bool ReadPlace(std::string_view text, Vec3& place) {
    const auto parts = Parts(text, '/');
    return parts.size() == 3 && ReadNumber(parts[0], place.x) && ReadNumber(parts[1], place.y) &&
           ReadNumber(parts[2], place.z);
}

void SetStart(RoomRecord& room, DateTime start) {
    room.T = start.ToIso();
    room.TS = UnixMilliseconds(start);
    room.S = RoomState::Waiting;
}

std::string PlaceOf(const RoomRecord& room, const RoomPlayerRecord& player) {
    const auto& map = GameData::GameModeDatas.at(room.GameMode)->mapReferences.at(room.MId);
    int number = 0;
    for (const auto& other : room.P) {
        // Only team mates listed earlier count: with the teams 1, 2, 1, 2 the fourth player gets
        // number 1.
        if (other->N == player.N) break;
        if (other->TI == player.TI) ++number;
    }
    return SpawnPlace(map, player.TI, number);
}

void TellStart(GameServer& server, const GameServer::Sessions& players, const RoomRecord& room) {
    const auto now = UnixMilliseconds(server.Now());
    // A start that has already passed gives a countdown of 0, not a negative one.
    server.Push(
        players, NetworkKey::MatchCountdown,
        MatchCountdownNews{
            .CD = static_cast<int>(std::max<std::int64_t>(room.TS - now, 0)), .TS = now, .MI = room.MId});
    for (const auto& player : room.P) {
        PlayerSpawnedNews place;
        place.P = player->N;
        place.N = PlaceOf(room, *player);
        place.HP = player->HP;
        server.Push(players, NetworkKey::PlayerSpawned, place);
    }
}

void TellRoomAndStart(GameServer& server, const std::shared_ptr<Session>& session, const RoomRecord& room,
                      const RoomPlayerRecord& player) {
    server.Push(session, NetworkKey::Room, room);
    server.Push(session, NetworkKey::TeamChanged, TeamChangedNews{.N = player.N, .TI = player.TI});
    TellStart(server, {session}, room);
}
