/*
 * Keeps the chat in one table, where a direct message is one whose recipient is not empty. Add
 * stamps a message, now and then clears old ones away, and writes it. Last and LastDirect ask for
 * a page, newest first, and Read turns the rows into messages in the order they were written.
 * lastTime_ is taken from the table at the start and rises with each message, so a time is enough
 * to order messages and to mark where a page ends.
 */
#include "server/chat_store.h"

#include "engine/data/text.h"

namespace {

constexpr double daysKept = 30;
constexpr int messagesKept = 1000;  // of each writer, so that who floods the chat loses only his own
constexpr int messagesBetweenCleanings = 10'000, messagesBetweenCounts = 100;

std::int64_t Number(DateTime moment) { return (moment - DateTime()).Microseconds(); }

// A request without an end reaches to the newest message. The queries leave out the end itself, so
// the time of the oldest message on one page can serve as the end of the page before it.
std::int64_t EndOf(const HistoryRequest& request) {
    return request.End == DateTime() ? std::numeric_limits<std::int64_t>::max() : Number(request.End);
}

}  // namespace

ChatStore::ChatStore(Database& database) : database_(database) {
    database_.Run(
        "CREATE TABLE IF NOT EXISTS messages (id INTEGER PRIMARY KEY, conversation TEXT NOT NULL,"
        " channel TEXT NOT NULL, sender TEXT NOT NULL, recipient TEXT NOT NULL, name TEXT NOT NULL,"
        " text TEXT NOT NULL, time INTEGER NOT NULL)");
    // A table that already exists is left as it is by the statement above, so the column may have
    // to be added; its old rows then count as read.
    const bool knowsUnread =
        database_.Ask("SELECT 1 FROM pragma_table_info('messages') WHERE name = 'unread'").Next();
    if (!knowsUnread) database_.Run("ALTER TABLE messages ADD COLUMN unread INTEGER NOT NULL DEFAULT 0");
    // Holds only the unread rows. A query must itself say "unread" to be able to use it.
    database_.Run("CREATE INDEX IF NOT EXISTS messages_unread ON messages (recipient, sender) WHERE unread");
    database_.Run("CREATE INDEX IF NOT EXISTS messages_of_conversation ON messages (conversation, time)");
    database_.Run("DROP INDEX IF EXISTS messages_from");
    database_.Run("CREATE INDEX IF NOT EXISTS messages_of_sender ON messages (sender, time)");
    database_.Run(
        "CREATE INDEX IF NOT EXISTS messages_to ON messages (recipient, time) WHERE recipient <> ''");
    // On an empty table max still gives one row, with NULL, which is read as 0.
    auto rows = database_.Ask("SELECT max(time) FROM messages");
    if (rows.Next()) lastTime_ = rows.Number(0);
}

// Pages of the history begin at a time, so no two messages have the same.
void ChatStore::Add(const std::string& conversation, ServiceMessage& message, DateTime now) {
    // When the last time is 500, a message at 500 or earlier, as after the clock is put back, gets
    // 501.
    lastTime_ = std::max(Number(now), lastTime_ + 1);
    // The count begins at 0, so the first message after a start cleans at once.
    if (added_++ % messagesBetweenCleanings == 0)
        database_.Run("DELETE FROM messages WHERE time < ?1", {Number(now - TimeSpan::FromDays(daysKept))});
    if (added_ % messagesBetweenCounts == 0) {  // most often it meets those who write most
        // The subquery finds the sender's 1001st newest message, which goes with all his older
        // ones. When he has fewer it gives NULL, and nothing is deleted.
        database_.Run(
            "DELETE FROM messages WHERE sender = ?1 AND time <="
            " (SELECT time FROM messages WHERE sender = ?1 ORDER BY time DESC LIMIT 1 OFFSET ?2)",
            {message.SenderId, messagesKept});
    }
    database_.Run(
        "INSERT INTO messages (conversation, channel, sender, recipient, name, text, time, unread)"
        " VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?7, ?4 <> '')",
        {conversation, message.ChannelName, message.SenderId, message.RecipientId, message.SenderName,
         message.Text, lastTime_});
    // Has to be asked before anything else is inserted.
    message.Id = std::to_string(database_.LastId());
    message.Time = DateTime() + TimeSpan::FromMicroseconds(lastTime_);
}

std::vector<ServiceMessage> ChatStore::Last(const std::string& conversation, const HistoryRequest& request) {
    return Read(
        database_.Ask("SELECT id, channel, sender, recipient, name, text, time FROM messages"
                      " WHERE conversation = ?1 AND time >= ?2 AND time < ?3"
                      " ORDER BY time DESC LIMIT ?4",
                      {conversation, Number(request.Start), EndOf(request), request.Count}));
}

std::vector<ServiceMessage> ChatStore::LastDirect(const std::string& player, const HistoryRequest& request) {
    return Read(
        database_.Ask("SELECT id, channel, sender, recipient, name, text, time FROM messages"
                      " WHERE recipient <> '' AND (sender = ?1 OR recipient = ?1)"
                      " AND time >= ?2 AND time < ?3 ORDER BY time DESC LIMIT ?4",
                      {player, Number(request.Start), EndOf(request), request.Count}));
}

std::vector<std::string> ChatStore::UnreadSenders(const std::string& player) {
    auto rows =
        database_.Ask("SELECT DISTINCT sender FROM messages WHERE recipient = ?1 AND unread", {player});
    std::vector<std::string> senders;
    while (rows.Next()) senders.push_back(rows.Text(0));
    return senders;
}

void ChatStore::MarkRead(const std::string& player, const std::string& sender) {
    database_.Run("UPDATE messages SET unread = 0 WHERE recipient = ?1 AND sender = ?2 AND unread",
                  {player, sender});
}

std::vector<ServiceMessage> ChatStore::Read(Database::Rows rows) {
    std::vector<ServiceMessage> messages;
    while (rows.Next()) {
        messages.push_back({
            .Id = std::to_string(rows.Number(0)),
            .ChannelName = rows.Text(1),
            .RecipientId = rows.Text(3),
            .SenderId = rows.Text(2),
            .SenderName = rows.Text(4),
            .Text = rows.Text(5),
            .Time = DateTime() + TimeSpan::FromMicroseconds(rows.Number(6)),
        });
    }
    std::ranges::reverse(messages);
    return messages;
}
