#pragma once

#include "game/data/protocol_enumerations.h"
#include "server/database.h"

/// Who is whose friend, and who has asked whom.
class FriendStore {
public:
    explicit FriendStore(Database& database);

    struct Tie {
        std::int64_t account = 0;
        std::string friendsId;
        FriendRelationType type = {};  // a friend, or one of the two kinds of requests
        std::string lastSeen;
    };
    /// In the order in which they were made.
    std::vector<Tie> TiesOf(std::int64_t account);
    /// Their accounts.
    std::vector<std::int64_t> FriendsOf(std::int64_t account);
    FriendRelationType Between(std::int64_t account, std::int64_t other);

    void Ask(std::int64_t account, std::int64_t other);
    void Befriend(std::int64_t account, std::int64_t other);
    void Part(std::int64_t account, std::int64_t other);

private:
    Database& database_;
};
