/*
 * Keeps friendships and open requests in one table, a row running from the account that asked to
 * the one that was asked. Queries look at both ends of a row, and the end at which the given
 * account stands decides what it sees. Accepting sets a flag in the row; refusing, withdrawing and
 * parting delete it.
 */
#include "server/friend_store.h"

namespace {

// Seen from one end of the row: while 7 waits for the answer of 9, 7 gets Outgoing_Request and 9
// gets Incoming_Request.
FriendRelationType TypeOf(bool isFriend, bool hasAsked) {
    if (isFriend) return FriendRelationType::Friend;
    return hasAsked ? FriendRelationType::Outgoing_Request : FriendRelationType::Incoming_Request;
}

}  // namespace

FriendStore::FriendStore(Database& database) : database_(database) {
    // UNIQUE stops a second row from 7 to 9 but not one from 9 to 7, so Between has to be
    // consulted before Ask.
    database_.Run(
        "CREATE TABLE IF NOT EXISTS friendships (id INTEGER PRIMARY KEY,"
        " asker INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,"
        " asked INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,"
        " accepted INTEGER NOT NULL DEFAULT 0, UNIQUE (asker, asked))");
    // The index behind UNIQUE starts with asker and is no help in finding rows by asked.
    database_.Run("CREATE INDEX IF NOT EXISTS friendships_of_asked ON friendships (asked)");
}

std::vector<FriendStore::Tie> FriendStore::TiesOf(std::int64_t account) {
    // Ordered by id, the oldest tie comes first; DropOldestRequest counts on that.
    auto rows = database_.Ask(
        "SELECT account, profile ->> 'FriendsId', accepted, asker = ?1, profile ->> 'LastSeen'"
        " FROM friendships JOIN profiles ON account = iif(asker = ?1, asked, asker)"
        " WHERE asker = ?1 OR asked = ?1 ORDER BY id",
        {account});
    std::vector<Tie> ties;
    while (rows.Next())
        ties.push_back(
            {rows.Number(0), rows.Text(1), TypeOf(rows.Number(2) != 0, rows.Number(3) != 0), rows.Text(4)});
    return ties;
}

std::vector<std::int64_t> FriendStore::FriendsOf(std::int64_t account) {
    auto rows = database_.Ask(
        "SELECT iif(asker = ?1, asked, asker) FROM friendships WHERE accepted AND (asker = ?1 OR asked = ?1)",
        {account});
    std::vector<std::int64_t> friends;
    while (rows.Next()) friends.push_back(rows.Number(0));
    return friends;
}

FriendRelationType FriendStore::Between(std::int64_t account, std::int64_t other) {
    auto rows = database_.Ask(
        "SELECT accepted, asker = ?1 FROM friendships"
        " WHERE (asker = ?1 AND asked = ?2) OR (asker = ?2 AND asked = ?1)",
        {account, other});
    return rows.Next() ? TypeOf(rows.Number(0) != 0, rows.Number(1) != 0) : FriendRelationType::None;
}

void FriendStore::Ask(std::int64_t account, std::int64_t other) {
    database_.Run("INSERT INTO friendships (asker, asked) VALUES (?1, ?2)", {account, other});
}

void FriendStore::Befriend(std::int64_t account, std::int64_t other) {
    // Only the one who was asked can accept: for the asker no row matches, and nothing changes.
    database_.Run("UPDATE friendships SET accepted = 1 WHERE asker = ?2 AND asked = ?1", {account, other});
}

void FriendStore::Part(std::int64_t account, std::int64_t other) {
    database_.Run("DELETE FROM friendships WHERE (asker = ?1 AND asked = ?2) OR (asker = ?2 AND asked = ?1)",
                  {account, other});
}
