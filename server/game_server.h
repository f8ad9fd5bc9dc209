#pragma once

#include "server/account_store.h"
#include "server/request_table.h"

/// Answers what the clients ask over their sockets. It all runs on one thread.
class GameServer {
public:
    /// Keeps the accounts in this folder.
    explicit GameServer(const std::string& folder);

    /// A message of a client has come. Throws when it is none; the connection is then not to be trusted.
    void Receive(const std::shared_ptr<Session>& session, std::string_view bytes);
    void Leave(const std::shared_ptr<Session>& session);

    template <class Record>
    void Push(const std::shared_ptr<Session>& session, int key, const Record& record) {
        Send(*session, key, ToJson(record));
    }

    /// Makes this the only session of its account.
    void SignIn(const std::shared_ptr<Session>& session);

    DateTime Now() const { return DateTime::UtcNow(); }

    Database database;
    AccountStore accounts{database};

private:
    static void Send(Session& session, int key, std::string text);
    std::string Answer(const std::shared_ptr<Session>& session, const MessageFrame& request,
                       std::vector<std::function<void()>>& afterwards);

    RequestTable requests_;
    std::unordered_map<std::int64_t, std::shared_ptr<Session>> online_;  // by account
};
