#pragma once

#include "game/data/social_records.h"
#include "server/database.h"

/// What players have written to each other lately.
class ChatStore {
public:
    explicit ChatStore(Database& database);

    /// Gives the message its id and its time, which is later than that of all others.
    void Add(const std::string& conversation, ServiceMessage& message, DateTime now);
    /// The request says how many and from when.
    std::vector<ServiceMessage> Last(const std::string& conversation, const HistoryRequest& request);
    /// Of all direct conversations of a player.
    std::vector<ServiceMessage> LastDirect(const std::string& player, const HistoryRequest& request);

    /// Who has written to a player what he has not read.
    std::vector<std::string> UnreadSenders(const std::string& player);
    void MarkRead(const std::string& player, const std::string& sender);

private:
    static std::vector<ServiceMessage> Read(Database::Rows rows);

    Database& database_;
    std::int64_t lastTime_ = 0;
    int added_ = 0;
};
