// Friendships, the requests that lead to them, and who is there. The player is always the one who has signed
// in.

#include "game/data/social_records.h"
#include "server/presence.h"

namespace {

// The limit on friends is checked for both sides when a request is accepted; the one on requests
// holds for those a player has sent and, separately, for those he has received. They are signed to
// match what ranges::count returns.
constexpr std::ptrdiff_t mostFriends = 200, mostRequests = 100;

std::ptrdiff_t Count(const std::vector<FriendStore::Tie>& ties, FriendRelationType type) {
    return std::ranges::count(ties, type, &FriendStore::Tie::type);
}

// Refuses whoever has no FriendsId yet. The others are told of a player by that id, so without it
// they could not be told who has asked or left.
const Account& Member(const Visit& visit) {
    if (visit.account.FriendsId.empty()) throw Refusal(Reason::NoSession);
    return visit.account;
}

// Refuses unknown players and the player himself, so no row can join an account to itself.
Profile Find(const Visit& visit, const std::string& friendsId) {
    auto found = visit.server.accounts.FindFriend(friendsId);
    if (!found || found->Id == visit.account.Id) throw Refusal(Reason::UnknownPlayer);
    return std::move(*found);
}

// Somebody with an open session is described by that session, and lastSeen is then ignored.
Shared<FriendPresence> PresenceOf(GameServer& server, std::int64_t account, DateTime lastSeen) {
    const auto session = server.FindOnline(account);
    if (session) return PresenceOf(server, *session);
    return Share(FriendPresence{Availability::Offline, lastSeen});
}

RelationshipList ListRelationships(const Visit& visit) {
    RelationshipList reply;
    for (const auto& tie : visit.server.friends.TiesOf(visit.account.Id)) {
        // A time that cannot be read becomes the default DateTime, so one bad profile does not
        // spoil the whole list.
        const auto lastSeen = DateTime::Parse(tie.lastSeen).value_or(DateTime());
        reply.Relationships.push_back(
            {tie.type, tie.friendsId, PresenceOf(visit.server, tie.account, lastSeen)});
    }
    return reply;
}

/// Tells the other one what has become of the two.
void Tell(Visit& visit, std::int64_t other, MessageKey<void, Relationship> key, FriendRelationType type) {
    // Runs only after the transaction is committed and the reply is sent. The listener is looked
    // up then, as he may have come or gone meanwhile, and the session's account is by then the one
    // that Run has handed back.
    visit.afterwards.push_back([&server = visit.server, session = visit.session, other, key, type] {
        const auto listener = server.FindOnline(other);
        if (!listener) return;
        server.Push(listener, key,
                    Relationship{type, session->account.FriendsId, PresenceOf(server, *session)});
    });
}

/// What the other one calls it.
FriendRelationType Mirrored(FriendRelationType type) {
    using enum FriendRelationType;
    // A request has two sides, so its kind is swapped; a friendship is the same from both.
    return type == Outgoing_Request ? Incoming_Request : type == Incoming_Request ? Outgoing_Request : type;
}

/// Nobody can keep all others from asking: the oldest request makes way. Both hear that it is gone.
void DropOldestRequest(Visit& visit, const Profile& asked, const std::vector<FriendStore::Tie>& ties) {
    using enum FriendRelationType;
    // TiesOf lists the oldest first, so the first match is the oldest request. There must be at
    // least one, or this would read past the end; AddFriend calls only when it has counted
    // mostRequests of them.
    const auto oldest = *std::ranges::find(ties, Incoming_Request, &FriendStore::Tie::type);
    visit.server.friends.Part(asked.Id, oldest.account);
    // Both records are captured by value, because the step runs after this function and its caller
    // have returned. Each of the two gets the tie as he saw it: incoming for the one who was
    // asked, outgoing for the one who had asked.
    visit.afterwards.push_back([&server = visit.server, asked, oldest] {
        const auto tell = [&](std::int64_t account, const Relationship& gone) {
            if (const auto listener = server.FindOnline(account))
                server.Push(listener, NetworkKey::RelationshipRemoved, gone);
        };
        tell(asked.Id, {Incoming_Request, oldest.friendsId});
        tell(oldest.account, {Outgoing_Request, asked.FriendsId});
    });
}

/// Accepts the other one's request, if there is one. Who only means to accept asks nobody himself.
RelationshipReply AddFriend(Visit& visit, const Relationship& request) {
    using enum FriendRelationType;
    auto& friends = visit.server.friends;
    const auto& player = Member(visit);
    const auto other = Find(visit, request.MemberId);
    // Both lists are read before anything changes, so the limits compare the numbers from before:
    // with 199 friends one more can be accepted, with 200 none.
    const auto ties = friends.TiesOf(player.Id), othersTies = friends.TiesOf(other.Id);
    // If the two are friends already, or the player's own request is still open, neither branch
    // below applies. Repeating the request then changes nothing and reports the tie as it stands.
    auto type = friends.Between(player.Id, other.Id);
    if (type == Incoming_Request) {
        if (Count(ties, Friend) >= mostFriends || Count(othersTies, Friend) >= mostFriends)
            throw Refusal(Reason::CannotDoNow);
        friends.Befriend(player.Id, other.Id);
        type = Friend;
        Tell(visit, other.Id, NetworkKey::RelationshipAdded, Friend);
    } else if (type == None && request.Type != Friend) {
        // Twenty requests may go out in a row; after that one more comes free every 1 / 0.2 = 5
        // seconds.
        constexpr double atOnce = 20, perSecond = 0.2;
        // The count is tested first, so that a player who is at the limit does not use up his
        // allowance as well.
        if (Count(ties, Outgoing_Request) >= mostRequests ||
            !visit.session->friendRequests.Take(visit.server.Now(), perSecond, atOnce))
            throw Refusal(Reason::CannotDoNow);
        // Must come before Ask: 100 open requests become 99, and the new one makes it 100 again.
        if (Count(othersTies, Incoming_Request) >= mostRequests) DropOldestRequest(visit, other, othersTies);
        friends.Ask(player.Id, other.Id);
        type = Outgoing_Request;
        Tell(visit, other.Id, NetworkKey::RelationshipAdded, Incoming_Request);
    }
    RelationshipReply reply;
    reply.Relationship = {type, other.FriendsId, PresenceOf(visit.server, other.Id, other.LastSeen)};
    return reply;
}

/// Only what the player means: a request that was accepted meanwhile stays a friendship. What the other one
/// was faster to end is at an end.
Respond RemoveRelationship(Visit& visit, const Relationship& request) {
    using enum FriendRelationType;
    const auto& player = Member(visit);
    const auto other = visit.server.accounts.FindFriend(request.MemberId);
    const auto type = other ? visit.server.friends.Between(player.Id, other->Id) : None;
    // An unknown player and one without a tie are treated alike: there is nothing left to remove,
    // and that counts as success.
    if (type == None) return {};
    // Compared from this player's side: to withdraw his own request he has to name
    // Outgoing_Request, to turn one down Incoming_Request.
    if (type != request.Type) throw Refusal(Reason::UnknownPlayer);
    visit.server.friends.Part(player.Id, other->Id);
    Tell(visit, other->Id, NetworkKey::RelationshipRemoved, Mirrored(type));
    return {};
}

Respond SetPresence(Visit& visit, const PresenceRequest& request) {
    // Kept in the session and not in the account, so it is gone when the session ends.
    visit.session->availability = request.Availability;
    return {};
}

}  // namespace

// Has to be called while the account still exists: its rows in friendships are deleted along with
// it, and TiesOf would then find nobody to tell.
void TellFriendsOfDeletion(Visit& visit) {
    for (const auto& tie : visit.server.friends.TiesOf(visit.account.Id))
        Tell(visit, tie.account, NetworkKey::RelationshipRemoved, Mirrored(tie.type));
}

void AddFriendsServiceRequests(RequestTable& requests) {
    requests.Add(NetworkKey::Relationships, ListRelationships);
    requests.Add(NetworkKey::AddFriend, AddFriend);
    requests.Add(NetworkKey::RemoveRelationship, RemoveRelationship);
    requests.Add(NetworkKey::SetPresence, SetPresence);
}
