// What players may know of each other. Who is whose friend is the business of the friends service.

#include "engine/data/text.h"
#include "game/data/friend_records.h"
#include "server/game_server.h"

namespace {

constexpr int playersOfAPage = 20;
constexpr std::size_t mostProfiles = 500;

// Builds the entry that both the list and the search send. Whether somebody is online comes from
// the open sessions, not from the profile.
Shared<FriendRecord> ReplyOf(const Visit& visit, const Profile& profile) {
    const auto reply = Share<FriendRecord>();
    reply->UID = profile.Id;
    reply->FI = profile.FriendsId;
    reply->FN = profile.FriendsName;
    reply->AT = profile.Picture;
    reply->IsOnline = visit.server.FindOnline(profile.Id) != nullptr;
    reply->FBI = profile.FacebookId;
    reply->LL = profile.LastSignIn.ToString();
    // The time of leaving is filled in only for those who are away.
    if (!reply->IsOnline) reply->LO = profile.LastSeen.ToString();
    // A comma follows every class, the last one too: classes 1 and 3 give "1,3,".
    for (const auto& hero : profile.Heroes) reply->CL += std::to_string(hero.Class) + ",";
    if (const auto* played = profile.Current()) {
        reply->PN = played->Name;
        reply->PC = played->Class;
        reply->LS = played->Stars;
    }
    return reply;
}

Respond SignUp(Visit& visit, const FriendServiceRequest& request) {
    // The id must be the player's own, or he could be found under somebody else's.
    if (request.FI != visit.account.PlayerId || request.FN.size() > 100 || request.AT.size() > 100)
        throw Refusal(Reason::BadRequest);
    visit.server.accounts.SetFriendsId(visit.account.Id, request.FI, request.FN);
    // The visit's copy has to change as well, because Run hands it back to the session once the
    // request is done.
    visit.account.FriendsId = request.FI;
    visit.account.FriendsName = request.FN;
    visit.account.Picture = request.AT;
    return {};
}

FriendListReply ListProfiles(const Visit& visit, const FriendListRequest& request) {
    FriendListReply reply;
    if (request.LFI.size() > mostProfiles) throw Refusal(Reason::BadRequest);
    for (const auto& id : request.LFI) {
        // Unknown ids are left out, so the reply may hold fewer entries than were asked for.
        if (const auto profile = visit.server.accounts.FindFriend(id))
            reply.FRS.push_back(ReplyOf(visit, *profile));
    }
    // Joined by commas without one at the end, which is why SetFavourite refuses an id that
    // contains a comma.
    for (const auto& favourite : visit.account.Favourites)
        reply.CR += (reply.CR.empty() ? "" : ",") + favourite;
    return reply;
}

/// No provider tells us who is who, so nobody is found.
FriendListReply ListSocialFriends(const Visit&, const FriendsByIdRequest&) { return {}; }

FriendSearchReply SearchPlayers(const Visit& visit, const FriendSearchRequest& request) {
    auto& accounts = visit.server.accounts;
    FriendSearchReply reply;
    constexpr std::size_t longestName = 100;  // bytes; each name is compared with it
    constexpr int lastPage = 50;
    // A search that is empty, too long or beyond the last page finds nobody, but is not refused.
    if (request.S.empty() || request.S.size() > longestName) return reply;
    if (request.P < 0 || request.P > lastPage) return reply;
    // Page 3 starts after (3 - 1) * 20 = 40 players.
    const int first = std::max(request.P - 1, 0) * playersOfAPage;  // pages 0 and 1 are the same
    std::vector<Profile> found;
    std::int64_t id = 0;
    if (request.T == FriendSearchRequest::ByUserId) {
        // An id has no further pages, so only the first one looks it up; text that is no number
        // finds nobody.
        if (ReadNumber(request.S, id) && first == 0) found = accounts.FindById(id);
    } else if (request.T == FriendSearchRequest::ByCharacterName) {
        found = accounts.FindByCharacter(request.S, first, playersOfAPage);
    } else {
        found = accounts.FindByFriendsName(request.S, first, playersOfAPage);
    }
    for (const auto& profile : found) reply.FRS.push_back(ReplyOf(visit, profile));
    return reply;
}

Respond SetFavourite(Visit& visit, const AnswerFriendRequest& request) {
    constexpr std::size_t mostFavourites = 200;
    auto& favourites = visit.account.Favourites;
    // Taken out first, so that a repeated favourite moves to the end instead of standing there
    // twice, and does not count towards the limit. If the new one is refused below, the removal is
    // dropped with the visit's account.
    std::erase(favourites, request.CR);
    // With F at 0 the removal was all that was wanted, and it succeeds even if the id was not in
    // the list.
    if (request.F == 0) return {};
    const bool isId =
        !request.CR.empty() && request.CR.size() <= 100 && request.CR.find(',') == std::string::npos;
    if (!isId || favourites.size() >= mostFavourites) throw Refusal(Reason::BadRequest);
    favourites.push_back(request.CR);
    return {};
}

}  // namespace

void AddFriendRequests(RequestTable& requests) {
    requests.Add(NetworkKey::FriendService, SignUp);
    requests.Add(NetworkKey::FriendList, ListProfiles);
    requests.Add(NetworkKey::FriendsById, ListSocialFriends);
    requests.Add(NetworkKey::FriendSearch, SearchPlayers);
    requests.Add(NetworkKey::AnswerFriend, SetFavourite);
}
