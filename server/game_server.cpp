/*
 * Leads each message of a client by its key to a handler and sends back what comes of it. What is
 * done in a match goes through Judge straight to the fighter; other requests pass through Answer
 * to Run, which works on a Visit inside a database transaction and hands the account back to the
 * session after the commit. What the visit leaves for afterwards runs once the reply is sent, and
 * is dropped if the request fails. The table of online sessions holds one per account, kept by
 * SignIn and Leave, while steps for later wait until Advance is called.
 */
#include "server/game_server.h"

#include <chrono>

#include "engine/data/lookup.h"
#include "engine/log/log.h"
#include "game/data/account_records.h"
#include "server/chat.h"
#include "server/day.h"
#include "server/goods.h"
#include "server/match.h"
#include "server/presence.h"

GameServer::GameServer(const std::string& folder) : database(folder + "/accounts.db") {
    // Each of these adds its handlers to the table. A key that none of them has added is refused
    // in Answer as a BadRequest.
    for (const auto add :
         {AddCharacterRequests, AddChatRequests, AddDeeds, AddFriendRequests, AddFriendsServiceRequests,
          AddInventoryRequests, AddMatchRequests, AddMatchResultRequests, AddQuestRequests, AddRaceRequests,
          AddRankingRequests, AddRewardRequests, AddRoomRequests, AddShopRequests, AddSignInRequests,
          AddUpgradeRequests, AddWeaponSkinRequests})
        add(requests_);
}

GameServer::~GameServer() {
    // An exception that left a destructor would end the process, so it is caught and logged here.
    try {
        for (const auto& [id, session] : online_) {
            session->account.LastSignOut = Now();
            accounts.Save(session->account);
        }
    } catch (...) {
        LogException("noting who was there");
    }
}

// Adds the time measured by the steady clock to the last result and takes the machine's time if
// that is later. If it gave 12:00:00 and ten seconds later the machine has been put back to 11:00,
// it gives 12:00:10; if the machine was put forward to 13:00, it gives 13:00 and goes on from
// there. The state lives in the function object, so a copy would run on its own.
std::function<DateTime()> GameServer::OnwardClock() {
    using Clock = std::chrono::steady_clock;
    return [last = DateTime::UtcNow(), seen = Clock::now()]() mutable {
        const auto before = std::exchange(seen, Clock::now());
        last += TimeSpan::FromSeconds(std::chrono::duration<double>(seen - before).count());
        return last = std::max(last, DateTime::UtcNow());
    };
}

void GameServer::Send(Session& session, int key, std::string text) {
    session.send(std::make_shared<const ServerMessage>(MessageFrame{key, std::move(text)}));
}

void GameServer::Receive(const std::shared_ptr<Session>& session, const MessageFrame& request) {
    // Deeds leave here: they are not counted as requests and have no steps afterwards.
    if (const auto* deed = requests_.FindDeed(request.key)) return Judge(*session, request, *deed);
    ++session->requests;
    std::vector<std::function<void()>> afterwards;
    std::string reply;
    try {
        reply = Answer(session, request, afterwards);
    } catch (const Refusal& refusal) {
        afterwards.clear();
        // A refusal is an ordinary answer, so it is not logged; the client reads the reason from
        // EC.
        reply = ToJson(Respond{.EC = static_cast<std::int16_t>(refusal.reason)});
    } catch (...) {
        LogException("request " + std::to_string(request.key));
        afterwards.clear();
        // Another time it may go well: the disk was full, say.
        reply = ToJson(Respond{.EC = static_cast<std::int16_t>(Reason::CannotDoNow)});
    }
    // Sent before the steps run, so the player has his answer before anything that those steps
    // push to him.
    Send(*session, request.key, std::move(reply));
    for (const auto& step : afterwards) Take(step, "what follows request " + std::to_string(request.key));
}

bool GameServer::Take(const std::function<void()>& step, const std::string& what) {
    try {
        step();
        return true;
    } catch (...) {
        LogException(what);
        return false;
    }
}

void GameServer::Judge(Session& session, const MessageFrame& request, const RequestTable::Deed& deed) {
    constexpr std::size_t longest = 16'000;
    constexpr double perSecond = 100, atOnce = 300;  // a bad connection brings many together
    const auto refuse = [&](Reason reason) {
        Send(session, request.key, ToJson(Respond{.EC = static_cast<std::int16_t>(reason)}));
    };
    const auto room = rooms.Of(session.account.Id);
    auto* fighter = room && room->match ? room->match->Find(session.account.Id) : nullptr;
    if (!fighter) return refuse(Reason::NotInMatch);
    // Dropped without an answer, unlike a deed of somebody who is in no match.
    if (room->record->S != RoomState::Playing || request.text.size() > longest) return;
    constexpr std::size_t usual = 250;  // bytes; the others get them too, so larger ones count as several
    // Starts at 0, so even an empty deed takes one turn: 249 bytes take one, 250 take two and 600
    // take three. Turns taken before the allowance runs out stay spent, though the deed is
    // dropped.
    for (std::size_t size = 0; size <= request.text.size(); size += usual) {
        if (!session.deeds.Take(Now(), perSecond, atOnce)) return;
    }
    try {
        deed(*room->match, *fighter, request.text);
    } catch (const Refusal& refusal) {
        refuse(refusal.reason);
    } catch (...) {
        LogException("deed " + std::to_string(request.key));
        refuse(Reason::BadRequest);
    }
}

std::string GameServer::Answer(const std::shared_ptr<Session>& session, const MessageFrame& request,
                               Steps& afterwards) {
    const auto* entry = requests_.Find(request.key);
    if (!entry) throw Refusal(Reason::BadRequest);
    // An account id of 0 means that nobody has signed in on this session. Only requests registered
    // for it are open to him.
    if (entry->from == RequestTable::From::Account && session->account.Id == 0)
        throw Refusal(Reason::NoSession);
    std::string reply;
    // The handler fills in the reply while Run is at work. If anything throws, the commit
    // included, the text is lost with this call and Receive writes another.
    afterwards = Run(session, request.key, entry->changes,
                     [&](Visit& visit) { reply = entry->answer(visit, request.text); });
    return reply;
}

GameServer::Steps GameServer::Run(const std::shared_ptr<Session>& session, int request, bool changes,
                                  const std::function<void(Visit&)>& step) {
    // The step works on the visit's account. If something throws before the commit, the session is
    // not given that account, and the steps gathered in the visit are dropped too.
    Visit visit{.server = *this, .session = session};
    visit.Open(session->account);
    Database::Transaction transaction(database);
    // A new day changes the account even when the request itself only reads, so it has to be saved
    // then. It begins before the step, which thus sees the account as it is today.
    if (visit.account.Id != 0 && BeginDay(visit)) changes = true;
    step(visit);
    if (changes && visit.account.Id != 0) {
        // Steps may have removed items or added some, so the order numbers are put right before
        // the account is saved.
        for (auto& character : visit.account.Characters) CloseGaps(character);
        // Written in the same transaction as the account, so that the book and the balance are
        // stored together or not at all.
        money.Write(visit.account, visit.purses, request, visit.why, Now());
        accounts.Save(visit.account);
    }
    transaction.Commit();
    // Only after the commit: were it earlier, a commit that failed would leave the session with
    // things the database does not have.
    session->account = std::move(visit.account);
    // Added last, so it runs after the visit's own steps and finds the session with its new
    // account.
    if (changes) visit.afterwards.push_back([this, session] { RoomChanged(session); });
    return std::move(visit.afterwards);
}

bool GameServer::Change(const std::shared_ptr<Session>& session, const std::function<void(Visit&)>& change) {
    const auto what = "a change of account " + std::to_string(session->account.Id);
    Steps afterwards;
    // Request 0 stands for no message of a client. There is no reply either, so a failure shows
    // only in the log and in the result.
    const bool isDone = Take([&] { afterwards = Run(session, 0, true, change); }, what);
    for (const auto& step : afterwards) Take(step, what);
    return isDone;
}

void GameServer::Change(std::int64_t account, const std::function<void(Visit&)>& change) {
    auto session = FindOnline(account);
    if (!session) {
        // A session for this one change. It is not entered among those online, so RoomChanged
        // stops at its first test.
        session = std::make_shared<Session>();
        try {
            session->account = accounts.Load(account);
        } catch (const Refusal&) {  // it was deleted
            return;
        } catch (...) {  // others are still to be changed
            return LogException("reading account " + std::to_string(account));
        }
    }
    Change(session, change);
}

void GameServer::After(double seconds, std::function<void()> step) {
    later_.emplace(Now() + TimeSpan::FromSeconds(seconds), std::move(step));
}

void GameServer::Advance() {
    while (!later_.empty() && later_.begin()->first <= Now()) {
        // Taken out before it runs: the step may call After itself, and one that throws is not
        // tried again. Steps for the same moment run in the order in which they were added.
        const auto step = later_.extract(later_.begin());
        Take(step.mapped(), "a step whose time had come");
    }
}

void GameServer::SignIn(const std::shared_ptr<Session>& session) {
    auto& current = online_[session->account.Id];
    // The new session takes the place first, so whoever looks up the account from here on finds it
    // and not the older one.
    const auto older = std::exchange(current, session);
    // Signing in again on the same session must not close it.
    if (!older || older == session) return;
    Push(older, NetworkKey::SessionTakenOver, Respond());
    LeaveChannels(*this, older);
    rooms.Lose(older);
    // Emptied so that Leave, when it comes for the older session, finds id 0 and does not save its
    // old state over what the new one has done since.
    older->account = {};
    older->close();
}

void GameServer::RoomChanged(const std::shared_ptr<Session>& session) {
    // A session that was replaced or has ended must not move or announce the player any more.
    if (FindOnline(session->account.Id) != session) return;
    LeaveFormerRooms(*this, session);
    TellFriends(*this, session);
}

bool GameServer::IsPlayedFrom(const std::string& host, std::int64_t character) const {
    return std::ranges::any_of(online_, [&](const auto& each) {
        const auto& session = *each.second;
        return session.host == host &&
               std::ranges::count(session.account.Characters, character, &Character::Id);
    });
}

std::shared_ptr<Session> GameServer::FindOnline(std::int64_t account) const {
    return Lookup(online_, account);
}

bool GameServer::IsAnybody(const std::function<bool(const Session&)>& isMeant) const {
    return std::ranges::any_of(online_, [&](const auto& each) { return isMeant(*each.second); });
}

void GameServer::AwaitSignIn(const std::shared_ptr<Session>& session) {
    constexpr double patience = 60;
    // Held weakly, so that waiting does not keep a closed session alive for the whole minute.
    After(patience, [weak = std::weak_ptr(session)] {
        const auto session = weak.lock();
        if (session && session->account.Id == 0) session->close();
    });
}

// Each part runs in Take of its own, so a failure in one does not keep the rest from being done.
void GameServer::Leave(const std::shared_ptr<Session>& session) {
    const auto what = "the end of a session of account " + std::to_string(session->account.Id);
    Take([&] { LeaveChannels(*this, session); }, what);
    const auto current = online_.find(session->account.Id);
    // After a takeover the account belongs to a newer session, which has to stay.
    if (current != online_.end() && current->second == session) {
        online_.erase(current);
        Take([&] { TellFriendsOfEnd(*this, *session); }, what);
    }
    Take([&] { rooms.Lose(session); }, what);
    if (session->account.Id != 0) {
        // Saved after the steps above, so that what they have done to the account is kept.
        session->account.LastSignOut = Now();
        Take([&] { accounts.Save(session->account); }, what);
    }
    // With id 0, a second call for the same session saves nothing.
    session->account = {};
}

Character& Visit::PlayedCharacter() {
    auto* character = account.Current();
    // Callers can rely on having a character and need no test of their own.
    if (!character) throw Refusal(Reason::UnknownCharacter);
    return *character;
}
