// What is sent, received and kept of the conversations.

#include "game/chat/vivox_manager.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/save_load_data.h"
#include "game/data/social_records.h"
#include "game/net/network_manager.h"
#include "game/net/session_host.h"

// Waits for the login and, for a channel that is not active, joins it for text; a conversation
// with a player needs no joining. The key is taken by value, as a reference could dangle while the
// coroutine is suspended.
Task<bool> VivoxManager::EnterConversationAsync(bool directed, std::string key) {
    const auto waiting = WaitForLoginAsync();
    const bool isReady = co_await waiting;
    if (isReady && !directed && !service->IsActive(key)) {
        const auto joining = JoinChannelAsync(key, ChatCapability::TextOnly);
        co_await joining;
    }
    co_return isReady;
}

Task<std::string> VivoxManager::SendMessageAsync(bool directed, std::string target, std::string text) {
    const auto entering = EnterConversationAsync(directed, target);
    const bool isReady = co_await entering;
    // An empty id tells the caller that there was no login and nothing was sent.
    if (!isReady) co_return "";
    const auto sending =
        directed ? service->SendToPlayer(target, text) : service->SendToChannel(target, text);
    co_return co_await sending;
}

/// As much as a player can type: other programs would push the names and words of all others out of sight.
static std::string Shortened(std::string_view text, int letters, int lines = 1) {
    std::size_t end = 0;
    for (; end < text.size(); ++end) {
        // Bytes of the form 10xxxxxx continue a UTF-8 letter and are not counted. "é" is c3 a9:
        // only c3 counts, so the cut never falls inside a letter.
        const bool beginsLetter = (text[end] & 0xc0) != 0x80;
        // With 2 letters allowed, "abc" stops at c and gives "ab". A line break also counts as a
        // letter, and with 10 lines allowed the tenth break ends the text; with one line, the
        // first does.
        if ((beginsLetter && --letters < 0) || (text[end] == '\n' && --lines < 1)) break;
    }
    return std::string(text.substr(0, end));
}

/// None when the text is not of this game.
Shared<ChatLogEntry> VivoxManager::Read(const ServiceMessage& message) const {
    const auto entry = Share<ChatLogEntry>();
    try {
        // Text that is not the expected JSON throws; the callers then skip the message.
        entry->Message = FromJson<ChatMessage>(message.Text);
    } catch (const std::exception& error) {
        FirebaseManager::LogError("Vivox Manager - Message", error.what());
        return nullptr;
    }
    constexpr int longestName = 20, longestMessage = 500, mostLines = 10;
    entry->Message.UserName = Shortened(entry->Message.UserName, longestName);
    entry->Message.Message = Shortened(entry->Message.Message, longestMessage, mostLines);
    entry->SenderId = message.SenderId;
    entry->RecipientId = message.RecipientId;
    entry->SenderName = message.SenderName;
    entry->Message.CharacterName = message.SenderName;  // the server knows who writes
    entry->ChannelName = message.ChannelName;
    // Decided by the sender's id from the service, not by anything written in the text.
    entry->FromSelf = message.SenderId == SessionHost::Instance->GetIdentity().playerId;
    entry->Time = message.Time;
    entry->MessageId = message.Id;
    return entry;
}

void VivoxManager::OnChannelMessageReceived(const ServiceMessage& message) {
    const auto entry = Read(message);
    // IsInLog does more than look: it may also turn an unsent entry into a sent one.
    if (!entry || IsInLog(message.ChannelName, *entry)) return;
    AddLogEntry(message.ChannelName, entry);
    GameEventHub::Trigger(GameEvent::Have_New_Channel_Message, entry);
}

/// Whoever shows the conversation marks the entry as read.
void VivoxManager::OnDirectedMessageReceived(const ServiceMessage& message) {
    const auto entry = Read(message);
    // The log is kept under the other player's id, so a message of one's own is looked up by its
    // recipient. Such a message can only settle an unsent entry; otherwise the next line drops it.
    if (!entry || IsInLog(entry->FromSelf ? message.RecipientId : message.SenderId, *entry)) return;
    if (entry->FromSelf) return;
    AddLogEntry(message.SenderId, entry);
    GameEventHub::Trigger(GameEvent::Have_New_Directed_Message, entry);
    // Looked at after the event, because a listener that shows the conversation may have set
    // IsRead by then.
    entry->IsRead ? MarkRead(entry->SenderId) : MarkUnread(entry->SenderId);
}

// Creates the log on first use, so the reference never leads to a null pointer.
ChatLog& VivoxManager::LogOf(const std::string& key) {
    auto& log = channelLogs[key];
    if (!log) log = Share<ChatLog::element_type>();
    return log;
}

// The first page of older messages ends just before the first one that is seen live.
void VivoxManager::AddLogEntry(const std::string& key, const Shared<ChatLogEntry>& entry) {
    auto& end = historyEndTimes[key];
    if (end == DateTime()) end = entry->Time;
    auto& log = *LogOf(key);
    log.insert(log.begin(), entry);
    if (log.size() <= MostMessages) return;
    // The oldest entries are dropped. The end time moves to the oldest one kept and the channel no
    // longer counts as complete, so the dropped ones can be loaded again.
    log.resize(MostMessages);
    end = log.back()->Time;
    std::erase(historyCompleteChannels, key);
}

// ---- Older messages, page by page

bool VivoxManager::IsInLog(const std::string& key, const ChatLogEntry& message) {
    // An unsent entry may be older than the message by any time, or newer by less than this, as
    // the clocks differ. Written at 12:00:05 and stamped 12:00:00 by the service, it matches;
    // written at 12:00:15, it does not.
    constexpr double clockError = 10;  // seconds
    const auto& log = *LogOf(key);
    const auto isSame = [&](const auto& entry) { return entry->MessageId == message.MessageId; };
    if (std::ranges::any_of(log, isSame)) return true;
    const auto isLost = [&](const auto& entry) {  // what he has written before may read the same
        const auto before = (entry->Time - message.Time).TotalSeconds();
        return entry->IsNotSent && message.FromSelf && before < clockError &&
               entry->Message.Message == message.Message.Message;
    };
    // The log begins with the newest, so of several unsent entries with the same words the latest
    // is taken.
    const auto lost = std::ranges::find_if(log, isLost);
    if (lost == log.end()) return false;
    (*lost)->IsNotSent = false;
    (*lost)->MessageId = message.MessageId;
    // The entry now has its real id and is known by it next time. Listeners hear of it again
    // because its state has changed, and true keeps the caller from adding it twice.
    GameEventHub::Trigger(GameEvent::Have_New_Directed_Message, *lost);
    return true;
}

// Appends at the old end of the log, so callers must go from newer to older messages.
bool VivoxManager::AddOlderEntry(const std::string& key, const Shared<ChatLogEntry>& entry) {
    if (IsInLog(key, *entry)) return false;
    LogOf(key)->push_back(entry);
    return true;
}

void VivoxManager::MarkComplete(const std::string& key) {
    if (!IsHistoryFullyLoaded(key)) historyCompleteChannels.push_back(key);
}

bool VivoxManager::IsHistoryFullyLoaded(const std::string& key) const {
    return std::ranges::count(historyCompleteChannels, key) > 0;
}

Task<> VivoxManager::LoadMessageHistoryAsync(bool directed, std::string key, LogCallback onMessages) {
    constexpr double daysOfPlayers = 10, daysOfChannels = 4;
    // Leaves times that are already there untouched, so a further page goes on where the last one
    // ended.
    historyStartTimes.try_emplace(key);
    historyEndTimes.try_emplace(key);
    const auto entering = EnterConversationAsync(directed, key);
    const bool isReady = co_await entering;
    if (!isReady) co_return;
    // The key goes into either PlayerId or ChannelName, and the other stays empty.
    HistoryRequest request{
        .Count = HistoryPageSize, .Start = historyStartTimes[key], .End = historyEndTimes[key]};
    (directed ? request.PlayerId : request.ChannelName) = key;
    std::vector<ServiceMessage> messages;
    try {
        const auto asking = service->GetHistory(request);
        messages = co_await asking;
    } catch (const std::exception&) {
        // onMessages is not called and the end time has not moved, so the same page can be asked
        // for again.
        co_return;
    }
    const auto page = Share<ChatLog::element_type>();
    // The service gives the oldest first and the log wants the newest first. The page holds only
    // entries that were not in the log yet.
    for (auto message = messages.rbegin(); message != messages.rend(); ++message) {
        const auto entry = Read(*message);
        if (entry && AddOlderEntry(key, entry)) page->push_back(entry);
    }
    // Counts what the service sent, not what was added: messages that were unreadable or already
    // known do not make a full page look like the last.
    bool isComplete = messages.size() < HistoryPageSize;
    if (!isComplete) {
        // The next page will end where this one begins. If its oldest message is 5 days old, a
        // channel is complete, while a conversation with a player goes on up to 10 days.
        const auto oldest = historyEndTimes[key] = messages.front().Time;
        const auto days = (NetworkManager::GetServerTime() - oldest).TotalDays();
        isComplete = days >= (directed ? daysOfPlayers : daysOfChannels);
    }
    if (isComplete) MarkComplete(key);
    onMessages(key, page);
}

Task<> VivoxManager::GetMessagesAsync(std::string key, bool directed, LogCallback onMessages) {
    const auto entering = EnterConversationAsync(directed, key);
    const bool isReady = co_await entering;
    if (!isReady) co_return;
    const auto log = channelLogs.find(key);
    // A log with at least one page is shown as it is, without asking the service.
    const bool isShort = log == channelLogs.end() || log->second->size() < HistoryPageSize;
    if (isShort && !IsHistoryFullyLoaded(key)) {
        const auto loading = LoadMessageHistoryAsync(directed, key, {});
        co_await loading;
    }
    // Searched for again, since loading may have created the log while this coroutine waited. With
    // no log the callback gets a null pointer.
    const auto loaded = channelLogs.find(key);
    onMessages(key, loaded == channelLogs.end() ? nullptr : loaded->second);
}

// ---- Who wrote while the player did not look

void VivoxManager::MarkUnread(const std::string& sender) {
    // A sender is listed once, but the flag is set and the event sent for each message.
    if (std::ranges::count(unreadSenderIds, sender) == 0) unreadSenderIds.push_back(sender);
    SaveLoadData::Data.HaveChatMessageNotRead = true;
    GameEventHub::Trigger(GameEvent::Have_Directed_Message_Not_Read);
}

void VivoxManager::MarkRead(const std::string& sender) {
    std::erase(unreadSenderIds, sender);
    // With two unread senders, reading one leaves the flag on; only the last one clears it.
    if (unreadSenderIds.empty()) SaveLoadData::Data.HaveChatMessageNotRead = false;
    service->MarkRead(sender);
}

/// A bad line hides nobody's words: it asks until the service answers.
Task<> VivoxManager::CheckUnreadDirectMessagesAsync() {
    constexpr float pause = 5;  // seconds
    // Ends with the first answer or with the logout, whichever comes first.
    while (service->IsLoggedIn()) {
        try {
            const auto asking = service->GetUnreadSenders();
            const auto senders = co_await asking;
            for (const auto& sender : senders) MarkUnread(sender);
            co_return;
        } catch (const std::exception&) {
        }
        // Stands after the catch block because C++ does not allow co_await inside one.
        co_await Seconds(pause);
    }
}
