/*
 * Keeps the members of a room, the record that clients see and the match in step, and pushes each
 * change to the members that have a session. Seat is the common way in: Enter uses it for one
 * player, before or during a match, and Gather for a whole group whose match begins at once. The
 * host is known by name in the record. What is remembered of players who may come back is used up
 * when they enter. MakeMatch sets the start time, creates the match and schedules its beginning.
 */
#include "server/room.h"

#include "engine/data/random.h"
#include "engine/data/text.h"
#include "game/common/cipher_utility.h"
#include "rules/game_modes.h"
#include "rules/match_length.h"
#include "server/match.h"
#include "server/match_start.h"
#include "server/replies.h"
#include "server/tables.h"

Room::Room(GameServer& server, int id, GameMode mode, int map) : server_(server) {
    record->TId = id;
    record->Uuid = CipherUtility::RandomString(16);
    record->TM = secondsOfMatch;
    SetMode(mode, map);
}

// M and GameMode hold the same mode in two forms and must change together; the starting score
// depends on the mode as well.
void Room::SetMode(GameMode mode, int map) {
    record->M = NameOf(mode);
    record->GameMode = mode;
    record->MId = map;
    record->SC = ScoringOf(mode, Settings()).StartText();
}

// Members whose connection is lost still count. With NPPTL at 5 the room is full at 10.
bool Room::IsFull() const { return std::ssize(members) >= Settings().NPPTL * 2; }

bool Room::IsFull(int team) const {
    const auto isThere = [=](const auto& player) { return player->TI == team; };
    return std::ranges::count_if(record->P, isThere) >= Settings().NPPTL;
}

bool Room::IsHost(std::int64_t account) const {
    const auto* member = Find(account);
    return member && member->player->N == record->H;
}

// The pointer leads into the vector of members and is invalid once somebody is seated or removed.
const Room::Member* Room::Find(std::int64_t account) const {
    const auto found = std::ranges::find(members, account, &Member::account);
    return found == members.end() ? nullptr : &*found;
}

const Room::Member* Room::Find(const std::string& name) const {
    const auto found = std::ranges::find(members, name, [](const auto& member) { return member.player->N; });
    return found == members.end() ? nullptr : &*found;
}

std::vector<std::shared_ptr<Session>> Room::Sessions() const {
    std::vector<std::shared_ptr<Session>> sessions;
    for (const auto& member : members) {
        if (member.session) sessions.push_back(member.session);
    }
    return sessions;
}

// The member and record->P share one player record, so a change through either shows in both. The
// returned reference lies in the vector and holds only until members changes.
const Shared<RoomPlayerRecord>& Room::Seat(const std::shared_ptr<Session>& session) {
    const auto& character = *session->account.Current();
    const auto player = RoomPlayerOf(character);
    player->lstRankPrevious = FormerPlaces(server_, character);
    members.push_back({session->account.Id, session, player});
    record->P.push_back(player);
    if (record->H.empty()) record->H = player->N;
    return members.back().player;
}

void Room::Enter(const std::shared_ptr<Session>& session) {
    // Collected before he is seated, so that he gets no news of his own arrival.
    const auto others = Sessions();
    const auto& player = Seat(session);
    player->SR = ready.erase(session->account.Id) > 0;
    if (match) {
        player->TI = match->TeamInNeed();
        player->SR = true;
        match->Admit(members.back());
        TellRoomAndStart(server_, session, *record, *player);
    } else {
        // extract also forgets the team, so it is restored once at most. If it has filled up
        // meanwhile, he enters without it.
        if (const auto team = teams.extract(session->account.Id); team && !IsFull(team.mapped()))
            player->TI = team.mapped();
        server_.Push(session, NetworkKey::Room, *record);
    }
    server_.Push(others, NetworkKey::PlayerJoined, *player);
    // This follows the news of his arrival, so the others know him before they hear that he is
    // host. Seat may have made him host already if there was none; then no news is needed.
    if (player->N != formerHost) return;
    formerHost.clear();
    if (record->H != player->N) SetHost(player->N);
}

bool Room::TakesSearchers() const {
    return match && !IsForFriends(record->GameMode) && !IsFull() && match->IsUndecided();
}

void Room::Gather(const std::vector<std::shared_ptr<Session>>& sessions) {
    const int firstTeam = Random::Between(1, 3);
    for (const auto& session : sessions) {
        const auto& player = Seat(session);
        // The size already includes the player just seated, so teams alternate: if firstTeam is 2,
        // four players get 2, 1, 2, 1.
        player->TI = members.size() % 2 == 1 ? firstTeam : 3 - firstTeam;
        player->SR = true;
    }
    MakeMatch();
    for (const auto& member : members) TellRoomAndStart(server_, member.session, *record, *member.player);
}

void Room::Leave(std::int64_t account) {
    const auto* member = Find(account);
    if (!member) return;
    // A copy, because the name is still needed after the member is erased.
    const auto name = member->player->N;
    std::erase(record->P, member->player);
    members.erase(members.begin() + (member - members.data()));
    if (members.empty()) return record->H.clear();  // whoever comes next rules
    const bool wasHost = record->H == name;
    // The longest-seated remaining member follows a departing host. The news of the departure
    // names him already, before SetHost changes the record.
    const auto& next = wasHost ? members.front().player->N : record->H;
    server_.Push(Sessions(), NetworkKey::PlayerLeft, PlayerLeftNews{.H = next, .N = name});
    if (wasHost) SetHost(next);
}

// The account must belong to a member, as the result of Find is used without a test; SetReady
// expects the same.
void Room::ChangeTeam(std::int64_t account, int team) {
    const auto& member = *Find(account);
    member.player->TI = team;
    server_.Push(Sessions(), NetworkKey::TeamChanged, TeamChangedNews{.N = member.player->N, .TI = team});
}

void Room::SetReady(std::int64_t account) {
    const auto& member = *Find(account);
    member.player->SR = true;
    server_.Push(Sessions(), NetworkKey::ReadyChanged, ReadyChangedNews{.N = member.player->N, .SR = true});
}

void Room::SetHost(const std::string& name) {
    record->H = name;
    server_.Push(Sessions(), NetworkKey::HostChanged, HostChangedNews{.H = name});
}

void Room::Change(GameMode mode, int map, const std::string& password) {
    SetMode(mode, map);
    record->Password = password;
    server_.Push(Sessions(), NetworkKey::RoomSettingsChanged,
                 RoomSettingsChangedNews{.GID = record->M, .MID = map, .PS = password});
}

void Room::MakeMatch() {
    SetStart(*record, server_.Now() + TimeSpan::FromSeconds(secondsUntilStart));
    try {
        match = std::make_shared<Match>(server_, *this);
    } catch (...) {  // nobody may be kept in a room without one
        Cancel();
        throw;
    }
    // The timer holds only a weak pointer, so it does not keep a closed room alive, and does
    // nothing if the room is gone. The delay is the one that the start time in the record was set
    // with.
    server_.After(secondsUntilStart, [weak = weak_from_this()] {
        if (const auto room = weak.lock()) room->match->Begin();
    });
}

void Room::Cancel() {
    // Sent before the room is closed, while its members can still be collected.
    server_.Push(Sessions(), NetworkKey::MatchCancelled, MatchCancelledNews());
    server_.rooms.Close(*this);
}

void Room::StartMatch() {
    MakeMatch();
    // The members know the room already and are told only of the start, unlike in Gather, where
    // they need the room too.
    TellStart(server_, Sessions(), *record);
    for (const auto& session : Sessions()) server_.RoomChanged(session);
}

void Room::Return(const std::shared_ptr<Session>& session) {
    const auto member = std::ranges::find(members, session->account.Id, &Member::account);
    if (member == members.end() || !match) return;
    // Searched above without Find, which gives only const access. The new session must be stored
    // for later pushes to reach him.
    member->session = session;
    match->Return(session->account.Id);
    TellRoomAndStart(server_, session, *record, *member->player);
}
