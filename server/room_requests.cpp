// Rooms that players open for each other. A request is checked first; what it does to the room, and with it
// to others, follows once the reply has gone out.

#include <ranges>

#include "engine/data/text.h"
#include "game/data/room_records.h"
#include "rules/game_modes.h"
#include "server/presence.h"
#include "server/replies.h"
#include "server/tables.h"

namespace {

constexpr std::size_t longestPassword = 20;
constexpr std::size_t longestList = 200;

struct Place {
    GameMode mode;
    int map;
};

/// Refuses what a room cannot be set to. Clients ask for the password with a keyboard of digits.
Place CheckSettings(const std::string& modeName, int map, const std::string& password) {
    const auto mode = ValueNamed<GameMode>(modeName);
    const bool isPassword =
        password.size() <= longestPassword && password.find_first_not_of("0123456789") == std::string::npos;
    if (!mode || !IsForFriends(*mode) || !isPassword || map < 0 ||
        map >= std::ssize(GameData::GameModeDatas.at(*mode)->mapNames))
        throw Refusal(Reason::BadRequest);
    return {*mode, map};
}

/// Who is in a match or carries no weapon cannot go into a room.
void CheckGuest(const Visit& visit) {
    const auto room = RoomOf(visit.server, visit.account);
    if (room && room->S != RoomState::Idle) throw Refusal(Reason::InMatch);
    if (!HasWeapon(visit.PlayedCharacter())) throw Refusal(Reason::NoWeapon);
}

std::shared_ptr<Room> OwnRoom(const Visit& visit) {
    auto room = visit.server.rooms.Of(visit.account.Id);
    if (!room) throw Refusal(Reason::NoRoom);
    return room;
}

/// Refuses all but the host, and him too once the match has begun.
std::shared_ptr<Room> HostedRoom(const Visit& visit) {
    auto room = OwnRoom(visit);
    if (!room->IsHost(visit.account.Id)) throw Refusal(Reason::NotHost);
    if (!room->IsOpen()) throw Refusal(Reason::CannotDoNow);
    return room;
}

/// Somebody else in the room.
const Room::Member& OtherMember(const Visit& visit, const Room& room, const std::string& name) {
    const auto* member = room.Find(name);
    if (!member || member->account == visit.account.Id) throw Refusal(Reason::UnknownPlayer);
    return *member;
}

Respond CreateRoom(const Visit& visit, const CreateRoomRequest& request) {
    const auto [mode, map] = CheckSettings(request.GID, request.MID, request.PS);
    CheckGuest(visit);
    visit.afterwards.push_back(
        [&rooms = visit.server.rooms, session = visit.session, mode, map, password = request.PS] {
            const auto room = rooms.Open(mode, map);
            room->record->Password = password;
            rooms.Enter(room, session);
        });
    return {};
}

Respond JoinRoom(const Visit& visit, const JoinRoomRequest& request) {
    const auto room = visit.server.rooms.Find(request.RID);
    if (!room) throw Refusal(Reason::NoRoom);
    if (!room->IsOpen()) throw Refusal(Reason::RoomClosed);
    CheckGuest(visit);
    const auto& password = room->record->Password;  // it may have changed since he was invited
    if (!password.empty() && !room->invited.contains(visit.account.Id)) {
        auto& wrongPasswords = visit.server.wrongPasswordsFrom;
        wrongPasswords.Check(visit.session->host, visit.server.Now());
        if (password != request.PS) {
            wrongPasswords.Count(visit.session->host, visit.server.Now());
            throw Refusal(Reason::WrongRoomPassword);
        }
    }
    if (room->IsFull()) throw Refusal(Reason::RoomFull);
    if (room->Find(visit.account.Id)) throw Refusal(Reason::CannotDoNow);
    visit.afterwards.push_back(
        [&rooms = visit.server.rooms, session = visit.session, room] { rooms.Enter(room, session); });
    return {};
}

Shared<ListedRoomRecord> LineOf(const Room& room) {
    const auto& record = *room.record;
    return Share(ListedRoomRecord{
        .RID = record.TId,
        .H = record.H.empty() ? room.formerHost : record.H,
        .GID = record.M,
        .GameMode = record.GameMode,
        .MID = record.MId,
        .NP = static_cast<int>(room.members.size()),
        .RP = !record.Password.empty(),
        .ST = record.S,
    });
}

/// Those that everybody can enter come first, then those with a password, full ones and those that play; of
/// equals the newest, for old ones may be forgotten.
RoomListReply ListRooms(const Visit& visit) {
    std::vector<const Room*> rooms;
    for (const auto& [id, room] : visit.server.rooms.All() | std::views::reverse) {
        if (IsForFriends(room->record->GameMode) && !room->members.empty()) rooms.push_back(room.get());
    }
    std::ranges::stable_sort(rooms, {}, [](const Room* room) {
        return !room->IsOpen() ? 3 : room->IsFull() ? 2 : room->record->Password.empty() ? 0 : 1;
    });
    if (rooms.size() > longestList) rooms.resize(longestList);
    RoomListReply reply;
    for (const auto* room : rooms) reply.LR.push_back(LineOf(*room));
    return reply;
}

/// Also one for which the list has no place, or whose host has left the game to tell friends its number.
RoomListReply FindRoom(const Visit& visit, const FindRoomRequest& request) {
    RoomListReply reply;
    const auto room = visit.server.rooms.Find(request.RID);
    if (room && IsForFriends(room->record->GameMode)) reply.LR.push_back(LineOf(*room));
    return reply;
}

Respond ChangeSettings(const Visit& visit, const RoomSettingsRequest& request) {
    const auto room = HostedRoom(visit);
    const auto [mode, map] = CheckSettings(request.GID, request.MID, request.PS);
    visit.afterwards.push_back(
        [room, mode, map, password = request.PS] { room->Change(mode, map, password); });
    return {};
}

ChangeTeamReply ChangeTeam(const Visit& visit, const ChangeTeamRequest& request) {
    const auto room = OwnRoom(visit);
    if (request.TI != 1 && request.TI != 2) throw Refusal(Reason::BadRequest);
    const auto& member = *room->Find(visit.account.Id);
    if (member.player->TI != request.TI) {
        if (!room->IsOpen()) throw Refusal(Reason::CannotDoNow);
        if (room->IsFull(request.TI)) throw Refusal(Reason::TeamFull);
    }
    visit.afterwards.push_back([&server = visit.server, room, session = visit.session, team = request.TI] {
        room->ChangeTeam(session->account.Id, team);
        server.RoomChanged(session);
    });
    return {.S = room->record->S};
}

/// Before the match the player is ready; later he wants to come in.
Respond BeReady(const Visit& visit) {
    visit.afterwards.push_back([room = OwnRoom(visit), session = visit.session] {
        room->IsOpen() ? room->SetReady(session->account.Id) : room->Return(session);
    });
    return {};
}

Respond StartMatch(const Visit& visit, const StartMatchRequest&) {
    const auto room = HostedRoom(visit);
    if (room->members.size() < 2) throw Refusal(Reason::NotReady);
    const auto isReady = [&](const Room::Member& member) {
        return member.player->TI != 0 && (member.player->SR || room->IsHost(member.account));
    };
    if (!std::ranges::all_of(room->members, isReady)) throw Refusal(Reason::NotReady);
    visit.afterwards.push_back([room] { room->StartMatch(); });
    return {};
}

Respond Kick(const Visit& visit, const KickPlayerRequest& request) {
    const auto room = HostedRoom(visit);
    if (!room->Find(request.N)) return {};  // he was faster
    const auto& member = OtherMember(visit, *room, request.N);
    visit.afterwards.push_back([&server = visit.server, room, guest = member.session,
                                account = member.account,
                                message = PlayerLeftNews{.H = room->record->H, .N = request.N}] {
        room->invited.erase(account);
        server.rooms.Leave(account);
        server.Push(guest, NetworkKey::PlayerLeft, message);  // tells him that it was not his wish
    });
    return {};
}

Respond HandOver(const Visit& visit, const ChangeHostRequest& request) {
    const auto room = HostedRoom(visit);
    OtherMember(visit, *room, request.N);
    visit.afterwards.push_back([room, name = request.N] { room->SetHost(name); });
    return {};
}

Respond InviteFriend(const Visit& visit, const InviteFriendRequest& request) {
    const auto room = OwnRoom(visit);
    const auto guest = visit.server.FindOnline(request.UID);
    const auto type = visit.server.friends.Between(visit.account.Id, request.UID);
    if (!guest || type != FriendRelationType::Friend) throw Refusal(Reason::UnknownPlayer);
    // Each asks the guest a question that he has to answer.
    constexpr double perSecond = 0.05, atOnce = 3;
    auto& turns = visit.session->invitations[request.UID];
    if (!room->IsOpen() || !turns.Take(visit.server.Now(), perSecond, atOnce))
        throw Refusal(Reason::CannotDoNow);
    RoomInvitationNews invitation;
    invitation.N = visit.PlayedCharacter().Name;
    invitation.RID = room->record->TId;
    invitation.PS = room->record->Password;
    visit.afterwards.push_back([&server = visit.server, room, guest, invitation] {
        room->invited.insert(guest->account.Id);
        server.Push(guest, NetworkKey::RoomInvitation, invitation);
    });
    return {};
}

}  // namespace

void AddRoomRequests(RequestTable& requests) {
    requests.Add(NetworkKey::CreateRoom, CreateRoom);
    requests.Add(NetworkKey::JoinRoom, JoinRoom);
    requests.Add(NetworkKey::RoomList, ListRooms);
    requests.Add(NetworkKey::FindRoom, FindRoom);
    requests.Add(NetworkKey::RoomSettings, ChangeSettings);
    requests.Add(NetworkKey::ChangeTeam, ChangeTeam);
    requests.Add(NetworkKey::Ready, BeReady);
    requests.Add(NetworkKey::StartMatch, StartMatch);
    requests.Add(NetworkKey::KickPlayer, Kick);
    requests.Add(NetworkKey::ChangeHost, HandOver);
    requests.Add(NetworkKey::InviteFriend, InviteFriend);
}
