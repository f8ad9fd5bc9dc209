#pragma once

#include <map>

#include "server/account_store.h"
#include "server/chat_store.h"
#include "server/friend_store.h"
#include "server/matchmaker.h"
#include "server/money_book.h"
#include "server/request_table.h"
#include "server/rooms.h"
#include "server/score_store.h"
#include "server/tries.h"

/// Answers what the clients ask over their sockets. It all runs on one thread; others decipher what comes and
/// encipher what goes out.
class GameServer {
public:
    /// Keeps the accounts in this folder.
    explicit GameServer(const std::string& folder);
    ~GameServer();

    /// A message of a client has come.
    void Receive(const std::shared_ptr<Session>& session, const MessageFrame& request);
    void Leave(const std::shared_ptr<Session>& session);
    /// Sends him away unless he signs in soon.
    void AwaitSignIn(const std::shared_ptr<Session>& session);

    template <class Request, class Record>
    void Push(const std::shared_ptr<Session>& session, MessageKey<Request, Record> key,
              const Record& record) {
        Send(*session, key, TextOf(record));
    }

    using Sessions = std::vector<std::shared_ptr<Session>>;
    template <class Request, class Record>
    void Push(const Sessions& sessions, MessageKey<Request, Record> key, const Record& record,
              std::int64_t mover = 0, bool isFleeting = false) {
        const auto message =
            std::make_shared<const ServerMessage>(MessageFrame{key, TextOf(record)}, mover, isFleeting);
        for (const auto& session : sessions) session->send(message);
    }

    /// Makes this the only session of its account.
    void SignIn(const std::shared_ptr<Session>& session);
    /// None when nobody has signed in to the account.
    std::shared_ptr<Session> FindOnline(std::int64_t account) const;
    /// Whether this holds for anybody who is signed in.
    bool IsAnybody(const std::function<bool(const Session&)>& isMeant) const;

    /// He has entered a room or left one, or has changed his team.
    void RoomChanged(const std::shared_ptr<Session>& session);

    /// Whether somebody is signed in from this machine to whom the character belongs.
    bool IsPlayedFrom(const std::string& host, std::int64_t character) const;

    /// Does something to a player that he has not asked for just now. False: it could not be done.
    bool Change(const std::shared_ptr<Session>& session, const std::function<void(Visit&)>& change);
    /// The same to one who may have gone.
    void Change(std::int64_t account, const std::function<void(Visit&)>& change);

    DateTime Now() const { return clock(); }
    /// Does it once Advance finds that the time has come.
    void After(double seconds, std::function<void()> step);
    void Advance();

    /// The machine's, but it goes on when that is put back: matches and searches wait for moments.
    std::function<DateTime()> clock = OnwardClock();

    // By account, and by the address of a machine, which many may share
    Tries wrongCodes{10, 10}, wrongCodesFrom{100, 100}, wrongPasswordsFrom{20, 60}, newGuestsFrom{100, 500},
        handshakesFrom{300, 36'000};
    Database database;
    AccountStore accounts{database};
    MoneyBook money{database};
    ScoreStore scores{database};
    FriendStore friends{database};
    ChatStore chats{database};
    Rooms rooms{*this};
    Matchmaker matchmaker{*this};
    struct Conversation {
        Sessions listeners;
        Turns messages;
    };
    std::unordered_map<std::string, Conversation> conversations;  // in the channels of the chat

private:
    static std::function<DateTime()> OnwardClock();

    using Steps = std::vector<std::function<void()>>;

    /// What fails is logged, and everything else goes on. False: it has failed.
    static bool Take(const std::function<void()>& step, const std::string& what);
    static void Send(Session& session, int key, std::string text);
    /// What players do in a match: it is frequent and touches no account. Only some of it has an answer.
    void Judge(Session& session, const MessageFrame& request, const RequestTable::Deed& deed);
    std::string Answer(const std::shared_ptr<Session>& session, const MessageFrame& request,
                       Steps& afterwards);
    /// Saves what the step has done to the account, unless it throws. Returns what is to be done then.
    Steps Run(const std::shared_ptr<Session>& session, int request, bool changes,
              const std::function<void(Visit&)>& step);

    RequestTable requests_;
    std::unordered_map<std::int64_t, std::shared_ptr<Session>> online_;  // by account
    std::multimap<DateTime, std::function<void()>> later_;
};
