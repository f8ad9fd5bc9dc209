/*
 * Keeps a copy of the player's relationships on the game server and tells its listeners what
 * changes. Initialize fetches the list, pushed messages and confirmed requests keep it current,
 * and CatchUp fetches it anew and reports the differences as if they had been pushed. CatchUp runs
 * after a new login of the same player, and after a late reply to a change whose outcome was in
 * doubt.
 */
#include "game/social/game_server_friends.h"

#include "game/data/sign_in_records.h"
#include "game/data/social_records.h"
#include "game/net/ask_server.h"
#include "game/startup/authentication_service_manager.h"

COMPONENT(GameServerFriends)

void GameServerFriends::OnStarted() {
    const auto& session = NetworkManager::Instance;
    session->AddMessageListener(NetworkKey::Login, {this, &GameServerFriends::OnLogin});
    for (const int key : {NetworkKey::AddFriend.number, NetworkKey::RemoveRelationship.number})
        session->AddMessageListener(key, {this, &GameServerFriends::OnChangeReply});
    const auto listen = [&](int key, auto hear) {
        session->AddMessageListener(
            key, {this, [hear](int, const std::string& json) { hear(FromJson<Relationship>(json)); }});
    };
    listen(NetworkKey::RelationshipAdded, [this](const Relationship& news) {
        // The copy is brought up to date before the news goes out, so whoever hears it and looks
        // at relationships finds the new state.
        Add(news);
        relationshipAdded(news);
    });
    listen(NetworkKey::RelationshipRemoved, [this](const Relationship& news) {
        Forget(news.MemberId);
        relationshipDeleted(news);
    });
    listen(NetworkKey::PresenceChanged, [this](const Relationship& news) { presenceChanged(news); });
}

Task<> GameServerFriends::Initialize() {
    const auto asking = AskServer(NetworkKey::Relationships, FriendListRequest());
    // Nothing is assigned until the reply is there: a failed request leaves the old list and
    // playerId as they were.
    relationships = (co_await asking).Relationships;
    playerId = AuthenticationServiceManager::GetPlayerId();
}

void GameServerFriends::OnLogin(int, const std::string& json) {
    // playerId is empty until Initialize has succeeded once, so the first login starts nothing
    // here. Nor does the login of another player, whose list must not be compared with this one.
    const bool isSamePlayer = !playerId.empty() && playerId == AuthenticationServiceManager::GetPlayerId();
    if (isSamePlayer && FromJson<Respond>(json).EC == 0) CatchUp();
}

/// Until the server answers: a new line may still be slow. When it breaks again, the next login catches up.
Task<> GameServerFriends::CatchUp() {
    // A copy, because Initialize replaces the list it is to be compared with.
    const auto before = relationships;
    try {
        const auto asking = Initialize();
        co_await asking;
    } catch (const RequestFailure& failure) {
        if (failure.code == NetworkManager::ServerNotRespondCode) CatchUp();
        co_return;
    }
    // Copied again, since the callbacks below may lead to changes of relationships while the loops
    // run.
    const auto now = relationships;
    const auto isIn = [](const auto& list, const Relationship& one) {
        return std::ranges::any_of(list, [&](const Relationship& other) {
            // The type counts too: an Outgoing_Request that has become a Friend is reported as the
            // request deleted and the friend added.
            return other.MemberId == one.MemberId && other.Type == one.Type;
        });
    };
    // Deletions go first. The other way round, a player whose type changed would be added and then
    // deleted again.
    for (const auto& old : before) {
        if (!isIn(now, old)) relationshipDeleted(old);
    }
    // Presence may have changed unheard in the meantime, so those who stayed are reported as well.
    for (const auto& each : now) isIn(before, each) ? presenceChanged(each) : relationshipAdded(each);
}

/// What the server has not confirmed in time it may still have done: its late reply says so.
template <class Reply>
Task<Reply> GameServerFriends::Change(MessageKey<Relationship, Reply> key, Relationship wanted) {
    try {
        const auto asking = AskServer(key, std::move(wanted));
        co_return co_await asking;
    } catch (const RequestFailure& failure) {
        // An earlier doubt is kept; a later failure with a clear answer must not wipe it out.
        isInDoubt = isInDoubt || NetworkManager::IsUnanswered(failure.code);
        throw;
    }
}

void GameServerFriends::OnChangeReply() {
    // Replies that came in time find no doubt and do nothing. The doubt is cleared first, so one
    // late reply starts one CatchUp.
    if (std::exchange(isInDoubt, false)) CatchUp();
}

Task<Relationship> GameServerFriends::AddFriend(std::string id) {
    return Ask(FriendRelationType::Outgoing_Request, std::move(id));
}
Task<Relationship> GameServerFriends::AcceptRequest(std::string id) {
    return Ask(FriendRelationType::Friend, std::move(id));
}

// Asking and accepting send the same message and differ in the type alone. What is stored is the
// relationship the server replied with; on a failure the exception passes through and the list
// stays unchanged.
Task<Relationship> GameServerFriends::Ask(FriendRelationType type, std::string id) {
    const auto asking = Change(NetworkKey::AddFriend, {type, std::move(id)});
    const auto reply = co_await asking;
    Add(reply.Relationship);
    co_return reply.Relationship;
}

Task<> GameServerFriends::Remove(FriendRelationType type, std::string id) {
    // The id is copied into the request because Forget needs it after the reply.
    const auto asking = Change(NetworkKey::RemoveRelationship, {type, id});
    co_await asking;
    Forget(id);
}

Task<> GameServerFriends::DeleteIncomingRequest(std::string id) {
    return Remove(FriendRelationType::Incoming_Request, std::move(id));
}
Task<> GameServerFriends::DeleteOutgoingRequest(std::string id) {
    return Remove(FriendRelationType::Outgoing_Request, std::move(id));
}
Task<> GameServerFriends::DeleteFriend(std::string id) {
    return Remove(FriendRelationType::Friend, std::move(id));
}

Task<> GameServerFriends::SetPresence(Availability availability, FriendActivity) {
    const auto asking = AskServer(NetworkKey::SetPresence, PresenceRequest{availability});
    co_await asking;
}

// Dropping the old entry first keeps one entry for each player, so a request turned friend is
// replaced. With type None nothing is put back.
void GameServerFriends::Add(const Relationship& relationship) {
    Forget(relationship.MemberId);
    if (relationship.Type != FriendRelationType::None) relationships.push_back(relationship);
}

void GameServerFriends::Forget(const std::string& id) {
    std::erase_if(relationships, [&](const auto& each) { return each.MemberId == id; });
}
