// Matches of one human and nine bots. The client plays them by itself; the server makes the room and tells
// who begins where. The room is part of the account, so that it outlives this program.

#include "engine/data/random.h"
#include "engine/data/text.h"
#include "game/common/cipher_utility.h"
#include "game/common/common_utils.h"
#include "game/data/network_key.h"
#include "rules/bots.h"
#include "server/game_server.h"
#include "server/map_places.h"
#include "server/replies.h"
#include "server/tables.h"

namespace {

constexpr int playersOfATeam = 5;
constexpr double secondsOfSearch = 2.5;   // long enough to read the button
constexpr double secondsUntilStart = 10;  // for loading the map
constexpr int secondsOfMatch = 310;       // the client ends it 10 seconds early

std::int64_t UnixMilliseconds(DateTime moment) {
    return (moment - DateTime(1970, 1, 1)).Microseconds() / 1000;
}

Shared<Respond27> RoomPlayer(const Character& character) {
    const auto player = Share<Respond27>();
    const auto worn = Worn(character);
    player->N = character.Name;
    player->CID = static_cast<std::uint8_t>(character.Class);
    player->SR = true;
    player->HP = HealthOf(character);
    player->WE = EquipmentText(worn, MainItemType::Weapons);
    player->SIR = EquipmentText(worn, MainItemType::Rings);
    for (const auto& item : worn) {
        if (item->IT == static_cast<int>(MainItemType::Wings)) player->SIW = item->SIID;
    }
    if (const auto* avatar = character.WornAvatar()) player->AVI = avatar->Kind;
    for (const auto& skin : character.Skins) {
        if (skin.IE) player->LWS.push_back(Share(skin));
    }
    player->VarnokStarPoint = character.Stars;
    return player;
}

Shared<Respond29> MakeRoom(Account& account, const Character& character, GameMode mode, DateTime start) {
    const auto& maps = GameData::GameModeDatas.at(mode)->mapNames;
    const auto room = Share<Respond29>();
    room->TId = account.NextId();
    room->Uuid = CipherUtility::RandomString(16);
    room->H = character.Name;
    room->P = MakeBots(Tables(), playersOfATeam * 2 - 1, character.Name, character.Class, LevelOf(character));
    room->P.insert(room->P.begin(), RoomPlayer(character));
    const int firstTeam = Random::Between(1, 3);
    for (std::size_t i = 0; i < room->P.size(); ++i) room->P[i]->TI = i % 2 == 0 ? firstTeam : 3 - firstTeam;
    room->T = start.ToIso();
    room->TM = secondsOfMatch;
    room->MId = Random::Between(0, static_cast<int>(maps.size()));
    room->SC = "0-0";
    room->S = RoomState::Waiting;
    room->TS = UnixMilliseconds(start);
    room->M = NameOf(mode);
    room->GameMode = mode;
    return room;
}

std::string PlaceOf(const Respond29& room, const Respond27& player) {
    const auto& map = GameData::GameModeDatas.at(room.GameMode)->mapReferences.at(room.MId);
    int number = 0;
    for (const auto& other : room.P) {
        if (other->N == player.N) break;
        if (other->TI == player.TI) ++number;
    }
    return SpawnPlace(map, player.TI, number);
}

/// The pushes that lead into a match, in the order in which the client needs them: each room record makes it
/// forget where the players are.
void TellRoom(GameServer& server, const std::shared_ptr<Session>& session, const RunningMatch& match) {
    const auto& room = *match.Room;
    server.Push(session, NetworkKey::Room, room);
    server.Push(session, NetworkKey::TeamChanged, Respond32{.N = match.Character, .TI = room.P.at(0)->TI});
    const auto now = UnixMilliseconds(server.Now());
    server.Push(
        session, NetworkKey::MatchCountdown,
        Respond34{
            .CD = static_cast<int>(std::max<std::int64_t>(room.TS - now, 0)), .TS = now, .MI = room.MId});
    for (const auto& player : room.P) {
        Respond35 place;
        place.P = player->N;
        place.N = PlaceOf(room, *player);
        place.HP = player->HP;
        server.Push(session, NetworkKey::PlayerSpawned, place);
    }
}

void StartMatch(Visit& visit) {
    auto& account = visit.account;
    const auto& character = visit.PlayedCharacter();
    const auto start = visit.server.Now() + TimeSpan::FromSeconds(secondsUntilStart);
    account.Match = {.Room = MakeRoom(account, character, GameMode::TEAM_DEATH, start),
                     .Start = start,
                     .Character = character.Name};
    visit.afterwards.push_back([&server = visit.server, session = visit.session, match = account.Match] {
        TellRoom(server, session, match);
        server.After(secondsUntilStart, [&server, session, match] {
            if (session->account.Match.Room == match.Room)
                server.Push(session, NetworkKey::MatchTime,
                            Respond28{.TimeMatch = match.Room->TM, .T = match.Room->T});
        });
    });
}

Respond Search(Visit& visit, const Request25& request) {
    const auto& character = visit.PlayedCharacter();
    const auto mode = ValueNamed<GameMode>(request.GameID);
    if (!mode) throw Refusal(Reason::BadRequest);
    if (visit.account.PenanceEnd > visit.server.Now()) throw Refusal(Reason::Penance);
    // Bots do not take zones and flags.
    if (*mode == GameMode::CONTENTION || *mode == GameMode::OCCUPY) throw Refusal(Reason::NoMatch);
    const auto isWeapon = [](const auto& item) {
        return item->IT == static_cast<int>(MainItemType::Weapons);
    };
    if (std::ranges::none_of(Worn(character), isWeapon)) throw Refusal(Reason::NoWeapon);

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

const Respond29& RoomOf(const Visit& visit) {
    const auto& room = visit.account.Match.Room;
    if (!room) throw Refusal(Reason::NoRoom);
    return *room;
}

Respond30 TellPlayer(const Visit& visit, const Request28& request) {
    for (const auto& player : RoomOf(visit).P) {
        if (player->N == request.N) return {.P = player};
    }
    throw Refusal(Reason::UnknownPlayer);
}

Respond55 TellSpawn(const Visit& visit) {
    const auto& room = RoomOf(visit);
    const auto& player = *room.P.at(0);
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
    if (RoomOf(visit).TId != request.TId) throw Refusal(Reason::NoRoom);
    auto match = visit.account.Match;
    match.Room = Share(*match.Room);
    match.Room->S = RoomState::Playing;
    visit.afterwards.push_back(
        [&server = visit.server, session = visit.session, match] { TellRoom(server, session, match); });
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
