/*
 * Tells friends what a player is doing. PresenceOf builds the state from his room, session and
 * heroes, TellFriends sends it on only if it differs from what was last told, and Tell pushes it
 * to friends who are online. The session keeps the last text told and whether a delayed message is
 * pending.
 */
#include "server/presence.h"

#include "game/data/room_records.h"
#include "game/data/social_records.h"
#include "server/replies.h"

namespace {

void Tell(GameServer& server, const Account& account, const Shared<FriendPresence>& presence) {
    const Relationship news{FriendRelationType::Friend, account.FriendsId, presence};
    for (const auto other : server.friends.FriendsOf(account.Id)) {
        if (const auto friendly = server.FindOnline(other))
            server.Push(friendly, NetworkKey::PresenceChanged, news);
    }
}

}  // namespace

// A shared room comes first. A match against bots counts until its time is up, and already before
// its start.
Shared<RoomRecord> RoomOf(const GameServer& server, const Account& account) {
    if (const auto room = server.rooms.Of(account.Id)) return room->record;
    const auto& match = account.Match;
    const bool isOn = match.Room && server.Now() < match.Start + TimeSpan::FromSeconds(match.Room->TM);
    return isOn ? match.Room : nullptr;
}

Shared<FriendPresence> PresenceOf(const GameServer& server, const Session& session) {
    const auto& account = session.account;
    const auto activity = Share<FriendActivity>();
    const auto room = RoomOf(server, account);
    activity->Status = !room                        ? FriendActivity::Status_Lobby
                       : room->S == RoomState::Idle ? FriendActivity::Status_InParty
                                                    : FriendActivity::Status_InGame;
    if (const auto* character = account.Current()) {
        // Every class is followed by a comma, also the last: classes 1 and 3 give "1,3,".
        for (const auto& each : account.Characters)
            activity->ListCharacterId += std::to_string(each.Class) + ",";
        activity->CharacterId = static_cast<std::uint8_t>(character->Class);
        activity->CharacterName = character->Name;
        activity->CharacterLevel = LevelOf(*character);
        activity->VarnokStarPoint = character->Stars;
    }
    return Share(FriendPresence{session.availability, account.LastSignIn, activity});
}

void TellFriends(GameServer& server, const std::shared_ptr<Session>& session) {
    if (session->account.FriendsId.empty()) return;
    const auto presence = PresenceOf(server, *session);
    auto text = ToJson(*presence, JsonForm::Full);
    // Comparing the whole text catches a change in any field, and news that say nothing new use up
    // none of the allowance below.
    if (session->toldPresence == text) return;
    // Who comes and goes all the time is told of with pauses: the last news is what counts.
    constexpr double perSecond = 1, atOnce = 5;
    if (!session->presences.Take(server.Now(), perSecond, atOnce)) {
        // One pending timer is enough for all changes that come in the meantime. toldPresence
        // stays as it is, so it still holds what friends really know.
        if (std::exchange(session->tellsPresenceLater, true)) return;
        return server.After(1 / perSecond, [&server, session] {
            // The flag is cleared before the room change is reported, so that a new delay can be
            // set up from then on.
            session->tellsPresenceLater = false;
            server.RoomChanged(session);
        });
    }
    session->toldPresence = std::move(text);
    Tell(server, session->account, presence);
}

void TellFriendsOfEnd(GameServer& server, const Session& session) {
    if (session.account.FriendsId.empty()) return;
    // The end goes out without comparison or pause, since no later message would make up for it.
    // It carries the present time and no activity.
    Tell(server, session.account, Share(FriendPresence{Availability::Offline, server.Now()}));
}
