// Devices, accounts and sessions.

#include "game/common/cipher_utility.h"
#include "game/data/account_records.h"
#include "game/data/sign_in_records.h"
#include "server/day.h"
#include "server/goods.h"
#include "server/presence.h"
#include "server/replies.h"

namespace {

DeviceSessionReply RegisterDevice(Visit& visit, const DeviceSessionRequest&) {
    // Signing up and signing in are both refused until the session has this ticket. Registering
    // again replaces it.
    visit.session->ticket = CipherUtility::RandomString(24);
    return {.Ss = visit.session->ticket, .SD = CipherUtility::RandomString(8)};
}

SignInReply SignUpGuest(Visit& visit, const SignInRequest& request) {
    const auto& session = *visit.session;
    // Guests sign up at the login server and then sign in at the game server, which SignIn checks
    // in the same way.
    if (session.server != ServerKind::Login || session.ticket.empty()) throw Refusal(Reason::NoSession);
    if (request.PID.empty() || request.PID.size() > 100) throw Refusal(Reason::BadRequest);
    auto& server = visit.server;
    // Counted against the machine he comes from, but only for a guest who is new; one who is known
    // can ask for his credentials again without using any of it.
    if (!server.accounts.KnowsGuest(request.PID)) server.newGuestsFrom.TakeFrom(session.host, server.Now());
    const auto credentials = server.accounts.SignUpGuest(request.PID, session.device);
    return {.Un = credentials.user, .Pw = credentials.password};
}

/// Nobody here can ask the provider whether the player is who he says.
SignInReply SignUpWithProvider(const Visit&, const SignInRequest&) {
    throw Refusal(Reason::UnverifiedProvider);
}

/// For those who come for the first time.
void Welcome(Visit& visit) {
    // Set and not added, which is right only for an account that has never signed in. SignIn sees
    // to that by LastSignIn.
    visit.account.Gems = 30;
    SendMail(visit, "Mail_title_2", "Mail_content_2",
             {{.Kind = goldKind, .Units = 500}, {.Kind = 107, .Units = 3}});
}

/// What the player had at his last visit is not new any more.
void ForgetNews(Account& account) {
    // Runs at each sign-in, so a mark seen during play belongs to something that has come since.
    for (auto& character : account.Characters) {
        for (auto& item : character.Items) item.IsNew = false;
        for (auto& avatar : character.Avatars) avatar.IsNew = false;
    }
}

/// The one whom the client names, or else the one of last time, but none that is being deleted if there is
/// another.
void ChooseHero(Visit& visit, const std::string& name) {
    auto& account = visit.account;
    const auto leaves = [&](const Character& hero) {
        return visit.server.accounts.LeavingSince(hero.Id).has_value();
    };
    const auto* last = account.Current();
    // A hero that the client names is taken even while it is being deleted. A name that the
    // account doesn't have falls through to the choice below.
    if (account.Find(name)) {
        account.CurrentCharacter = name;
    } else if ((!last || leaves(*last)) && !account.Characters.empty()) {
        // If all are being deleted, the first one is played all the same. An account without
        // characters keeps its current name as it is.
        const auto other = std::ranges::find_if_not(account.Characters, leaves);
        account.CurrentCharacter = (other == account.Characters.end() ? account.Characters[0] : *other).Name;
    }
}

LoginReply SignIn(Visit& visit, const LoginRequest& request) {
    const auto& session = visit.session;
    if (session->server != ServerKind::Game || session->ticket.empty()) throw Refusal(Reason::NoSession);
    // Taken before Open puts another account into the visit; 0 when the session had not signed in.
    const auto former = visit.account.Id;
    visit.Open(visit.server.accounts.SignIn({request.Un, request.Pw}));
    // One session stays with one account. Signing in again to the same one is allowed.
    if (former != 0 && former != visit.account.Id) throw Refusal(Reason::SignedIn);
    const auto room = RoomOf(visit.server, visit.account);
    // A room that is still idle has no match to return to, so the hero may be changed there.
    const bool isInMatch = room && room->S != RoomState::Idle;
    if (!isInMatch) ChooseHero(visit, request.N);  // a match goes on with the one who has begun it
    // Left for after the request, with the session held by its own pointer and not through the
    // visit.
    visit.afterwards.push_back([&server = visit.server, session] { server.SignIn(session); });
    const auto now = visit.server.Now();
    // Has to be asked before LastSignIn is set below, or nobody would ever be welcomed.
    if (visit.account.LastSignIn == DateTime()) Welcome(visit);
    BeginDay(visit);
    ForgetNews(visit.account);
    visit.account.LastSignIn = now;

    const auto& calendar = visit.account.DailyLogin;
    // Done before the reply is made, so that the client gets the characters with their stacks
    // already joined.
    if (MayJoinStacks(visit)) std::ranges::for_each(visit.account.Characters, JoinStacks);
    const auto& links = visit.account.Links;
    // A match to return to is named in TId, which is 0 when there is none. The missed gold is set
    // to 0 as it is read, so it is told once.
    LoginReply reply{
        .Ss = session->ticket,
        .GM = visit.account.Gems,
        .TId = isInMatch ? room->TId : 0,
        .FId = links.FID,
        .FN = links.FBN,
        .GId = links.GGID,
        .GN = links.GGN,
        .CId = links.GCID,
        .CN = links.GCN,
        .FRId = visit.account.FriendsId,
        .UId = visit.account.Id,
        .EF = visit.account.MatchesToday,
        .AId = links.AID,
        .AN = links.AN,
        .DN = static_cast<std::uint8_t>(calendar.Day),
        .MG = std::exchange(visit.account.MissedGold, 0),
    };
    // Days 1, 2 and 5 become "1,2,5"; without claimed days the text stays empty.
    for (const int day : calendar.Claimed) reply.DR += (reply.DR.empty() ? "" : ",") + std::to_string(day);
    for (const auto& character : visit.account.Characters) reply.P.push_back(ReplyOf(character));
    // Brings the chosen hero to the front. The others may change their order, for partition
    // doesn't keep it.
    std::ranges::partition(reply.P,
                           [&](const auto& hero) { return hero->N == visit.account.CurrentCharacter; });
    return reply;
}

Respond SignOut(Visit& visit) {
    // Waits until the request is done, since the reply still belongs to the signed-in session. The
    // session then leaves and is awaited again as one that may sign in.
    visit.afterwards.push_back([&server = visit.server, session = visit.session] {
        server.Leave(session);
        server.AwaitSignIn(session);
    });
    return {};
}

Respond DeleteAccount(Visit& visit) {
    // While the account still exists, as its friends are found through it.
    TellFriendsOfDeletion(visit);
    visit.server.accounts.Delete(visit.account.Id);
    // Messages name him by PlayerId, as sender or recipient, and not by the Id that is deleted
    // above.
    visit.server.database.Run(
        "DELETE FROM messages WHERE recipient <> '' AND (sender = ?1 OR recipient = ?1)",
        {visit.account.PlayerId});
    return SignOut(visit);
}

/// The request names only what is new.
Respond LinkAccount(Visit& visit, const LinkAccountRequest& request) {
    using Link = LinkAccountRequest;
    // The order is fixed, because the place in this list is the number that accounts.Link gets:
    // FID is 1, GGID 2, GCID 3 and AID 4. A new provider belongs at the end.
    constexpr std::pair<std::string Link::*, std::string Link::*> providers[] = {{&Link::FID, &Link::FBN},
                                                                                 {&Link::GGID, &Link::GGN},
                                                                                 {&Link::GCID, &Link::GCN},
                                                                                 {&Link::AID, &Link::AN}};
    auto& links = visit.account.Links;
    int provider = 0;
    for (const auto& [id, name] : providers) {
        // Counted before the empty ones are skipped. A request with GCID alone must still give 3.
        ++provider;
        if ((request.*id).empty()) continue;
        // Comes before the account's own record is changed, so a link that is refused by an
        // exception leaves that record as it was for this provider.
        visit.server.accounts.Link(visit.account.Id, provider, request.*id);
        links.*id = request.*id;
        // Without a name in the request the one known before stays.
        if (!(request.*name).empty()) links.*name = request.*name;
    }
    return {};
}

ServerTimeReply TellTime(const Visit& visit) { return {.T = visit.server.Now().ToIso()}; }

}  // namespace

void AddSignInRequests(RequestTable& requests) {
    using enum RequestTable::From;
    // Device lets a session ask before it has signed in. Deleting and linking go without it, as
    // they work on the account of the visit.
    requests.Add(NetworkKey::DeviceSession, RegisterDevice, Device);
    requests.Add(NetworkKey::LoginGuest, SignUpGuest, Device);
    for (const auto key : {NetworkKey::LoginGoogle, NetworkKey::LoginFacebook, NetworkKey::LoginGameCenter,
                           NetworkKey::LoginApple})
        requests.Add(key, SignUpWithProvider, Device);
    requests.Add(NetworkKey::Login, SignIn, Device);
    requests.Add(NetworkKey::Logout, SignOut, Device);
    requests.Add(NetworkKey::DeleteAccount, DeleteAccount);
    requests.Add(NetworkKey::LinkAccount, LinkAccount);
    requests.Add(NetworkKey::ServerTime, TellTime, Device);
}
