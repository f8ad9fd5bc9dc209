// Matches of one human and nine bots. The client plays them by itself; the server makes the room and tells
// who begins where. The room is part of the account, so that it outlives this program.

#include "engine/data/random.h"
#include "engine/data/text.h"
#include "game/common/cipher_utility.h"
#include "game/common/common_utils.h"
#include "game/data/network_key.h"
#include "rules/bots.h"
#include "server/match_start.h"
#include "server/presence.h"
#include "server/replies.h"
#include "server/tables.h"

namespace {

constexpr int playersOfATeam = 5;
constexpr double secondsOfSearch = 2.5;  // long enough to read the button
constexpr int secondsOfMatch = 310;      // the client ends it 10 seconds early

Shared<Respond29> MakeRoom(GameServer& server, const Character& character, GameMode mode, DateTime start) {
    const auto& maps = GameData::GameModeDatas.at(mode)->mapNames;
    const auto room = Share<Respond29>();
    room->TId = server.rooms.NextId();
    room->Uuid = CipherUtility::RandomString(16);
    room->H = character.Name;
    room->P = MakeBots(Tables(), playersOfATeam * 2 - 1, character.Name, character.Class, LevelOf(character));
    room->P.insert(room->P.begin(), RoomPlayerOf(character));
    room->P[0]->SR = true;
    const int firstTeam = Random::Between(1, 3);
    for (std::size_t i = 0; i < room->P.size(); ++i) room->P[i]->TI = i % 2 == 0 ? firstTeam : 3 - firstTeam;
    room->TM = secondsOfMatch;
    room->MId = Random::Between(0, static_cast<int>(maps.size()));
    room->SC = "0-0";
    room->M = NameOf(mode);
    room->GameMode = mode;
    SetStart(*room, start);
    return room;
}

void StartMatch(Visit& visit) {
    auto& account = visit.account;
    const auto& character = visit.PlayedCharacter();
    const auto start = visit.server.Now() + TimeSpan::FromSeconds(secondsUntilStart);
    account.Match = {.Room = MakeRoom(visit.server, character, GameMode::TEAM_DEATH, start),
                     .Start = start,
                     .Character = character.Name};
    visit.afterwards.push_back([&server = visit.server, session = visit.session, match = account.Match] {
        TellRoomAndStart(server, session, *match.Room, *match.Room->P.at(0));
        server.After(secondsUntilStart, [&server, session, match] {
            if (session->account.Match.Room == match.Room)
                server.Push(session, NetworkKey::MatchTime,
                            Respond28{.TimeMatch = match.Room->TM, .T = match.Room->T});
        });
    });
}

Respond Search(Visit& visit, const Request25& request) {
    const auto mode = ValueNamed<GameMode>(request.GameID);
    if (!mode) throw Refusal(Reason::BadRequest);
    if (visit.account.PenanceEnd > visit.server.Now()) throw Refusal(Reason::Penance);
    // Bots do not take zones and flags.
    if (*mode == GameMode::CONTENTION || *mode == GameMode::OCCUPY) throw Refusal(Reason::NoMatch);
    if (!HasWeapon(visit.PlayedCharacter())) throw Refusal(Reason::NoWeapon);

    visit.account.Match = {};
    visit.afterwards.push_back([&server = visit.server, session = visit.session] {
        server.Push(session, NetworkKey::MatchFound, Respond());
        server.After(secondsOfSearch, [&server, session, search = ++session->search] {
            if (session->account.Id != 0 && session->search == search) server.Change(session, StartMatch);
        });
    });
    return {};
}

Respond StopSearch(const Visit& visit) {
    ++visit.session->search;
    return {};
}

/// Penalties grow with each match of the day that is left.
void Punish(Visit& visit, int& count, const std::vector<int>& minutes) {
    if (minutes.empty()) return;
    const auto place = std::min<std::size_t>(count++, minutes.size() - 1);
    visit.account.PenanceEnd = visit.server.Now() + TimeSpan::FromSeconds(minutes[place] * 60);
}

Respond LeaveRoom(Visit& visit, const Request30& request) {
    ++visit.session->search;
    visit.afterwards.push_back(
        [&rooms = visit.server.rooms, account = visit.account.Id] { rooms.Leave(account); });
    const auto match = std::exchange(visit.account.Match, {});
    if (!match.Room) return {};
    const auto end = match.Start + TimeSpan::FromSeconds(match.Room->TM);
    if (visit.server.Now() < match.Start || visit.server.Now() > end) return {};
    if (request.L == Request30::LeaveRoomType_PlayerLeave)
        Punish(visit, visit.account.MatchesLeft, GameData::PenanceUserLeaveRoom);
    if (request.L == Request30::LeaveRoomType_KickAfk)
        Punish(visit, visit.account.MatchesIdled, GameData::PenanceUserAfk);
    return {};
}

Respond11 TellPenance(const Visit& visit) {
    Respond11 reply;
    if (visit.account.PenanceEnd > visit.server.Now()) reply.TPA = visit.account.PenanceEnd.ToIso();
    return reply;
}

const Respond29& OwnRoom(const Visit& visit) {
    const auto room = RoomOf(visit.server, visit.account);
    if (!room) throw Refusal(Reason::NoRoom);
    return *room;
}

const Respond27& OwnPlayer(const Visit& visit, const Respond29& room) {
    const auto isOwn = [&](const auto& player) {
        return std::ranges::count(visit.account.Characters, player->N, &Character::Name) > 0;
    };
    const auto player = std::ranges::find_if(room.P, isOwn);
    if (player == room.P.end()) throw Refusal(Reason::NoRoom);
    return **player;
}

Respond30 TellPlayer(const Visit& visit, const Request28& request) {
    for (const auto& player : OwnRoom(visit).P) {
        if (player->N == request.N) return {.P = player};
    }
    throw Refusal(Reason::UnknownPlayer);
}

Respond55 TellSpawn(const Visit& visit) {
    const auto& room = OwnRoom(visit);
    const auto& player = OwnPlayer(visit, room);
    Respond55 reply;
    reply.HP = player.HP;
    const auto place = PlaceOf(room, player);
    for (const auto part : Parts(std::string_view(place).substr(0, place.find('&')), '/'))
        reply.SP.push_back(CommonUtils::ParseFloat(part));
    reply.TS = room.T;
    reply.TId = static_cast<int>(room.TId);
    reply.TM = room.TM;
    reply.MId = room.MId;
    return reply;
}

Respond Rejoin(Visit& visit, const Request26& request) {
    const auto room = Share(OwnRoom(visit));
    if (room->TId != request.TId) throw Refusal(Reason::NoRoom);
    room->S = RoomState::Playing;
    visit.afterwards.push_back(
        [&server = visit.server, session = visit.session, room, player = OwnPlayer(visit, *room)] {
            TellRoomAndStart(server, session, *room, player);
        });
    return {};
}

Respond Acknowledge(const Visit&) { return {}; }

}  // namespace

void AddMatchRequests(RequestTable& requests) {
    requests.Add(NetworkKey::AutoMatch, Search);
    requests.Add(NetworkKey::StopMatching, StopSearch);
    requests.Add(NetworkKey::LeaveRoom, LeaveRoom);
    requests.Add(NetworkKey::Penance, TellPenance);
    requests.Add(NetworkKey::PlayerInfo, TellPlayer);
    requests.Add(NetworkKey::SpawnInfo, TellSpawn);
    requests.Add(NetworkKey::EnterRoom, Rejoin);
    requests.Add(NetworkKey::PlayerIdle, Acknowledge);
}
