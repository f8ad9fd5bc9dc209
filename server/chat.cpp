// Channels and messages of the chat. Who writes is who has signed in, under the name of his character.

#include "server/chat.h"

#include "engine/data/text.h"
#include "game/data/social_records.h"
#include "server/presence.h"

namespace {

constexpr std::size_t longestText = 8000;  // bytes; 500 characters and what comes with them
constexpr int longestPage = 50;
constexpr double messagesAtOnce = 5, messagesPerSecond = 1;
constexpr double deliveriesPerSecond = 10'000;  // of a channel: the larger it is, the slower it talks

/// "English_3"
bool IsWorldChannel(std::string_view name) {
    constexpr std::string_view languages[] = {"English", "Vietnamese", "Thai", "Indonesian"};
    constexpr char lastRoom = '5';
    const auto sign = name.find('_');
    // The room keeps its sign: English_3 gives "_3", so two bytes mean a single digit. Without a
    // sign the position is npos, which substr would reject with an exception; min turns it into an
    // empty rest.
    const auto room = name.substr(std::min(sign, name.size()));
    return sign != name.npos && std::ranges::count(languages, name.substr(0, sign)) > 0 && room.size() == 2 &&
           room[1] >= '1' && room[1] <= lastRoom;
}

/// What stands for a channel here; empty for one that the player may not join. A room can get the number that
/// another one had before, so theirs is more than its name.
std::string ConversationOf(const GameServer& server, const Account& account, const std::string& name,
                           ChatCapability capability) {
    // World channels stand for themselves. In a room whose TId is 12, a player whose TI is 1 may
    // join Room_Chat_12 for text and 12_1 for sound; any other name gives an empty result.
    const bool isText = capability == ChatCapability::TextOnly;
    if (isText && IsWorldChannel(name)) return name;
    const auto room = RoomOf(server, account);
    if (!room) return "";
    const auto number = std::to_string(room->TId);
    const auto isPlayer = [&](const auto& player) { return player->N == account.CurrentCharacter; };
    const auto player = std::ranges::find_if(room->P, isPlayer);
    if (player == room->P.end()) return "";
    const auto own = isText ? "Room_Chat_" + number : Join(number, "_", std::to_string((*player)->TI));
    // The Uuid tells two rooms with the same number apart, so their listeners and history do not
    // mix.
    return name == own ? Join(name, " ", room->Uuid) : "";
}

std::string DirectConversation(const std::string& player, const std::string& other) {
    // The smaller id comes first, so both players get the same conversation whoever writes.
    return Join(std::min(player, other), " ", std::max(player, other));
}

ParticipantNews NewsOf(const Session& session, const std::string& channel, bool isThere) {
    return {channel, session.account.PlayerId, session.account.CurrentCharacter, isThere};
}

Respond JoinChannel(const Visit& visit, const ChannelRequest& request) {
    const auto conversation = ConversationOf(visit.server, visit.account, request.Name, request.Capability);
    if (conversation.empty()) throw Refusal(Reason::NoRoom);
    const auto& session = visit.session;
    // Without this, a second request would enter the session twice among the listeners and it
    // would get each message double.
    if (session->channels.contains(request.Name)) return {};
    // The session and the conversation each know of the other. Both entries are made here and have
    // to be removed together, as Leave does.
    session->channels[request.Name] = {conversation, request.Capability};
    visit.server.conversations[conversation].listeners.push_back(session);
    if (request.Capability == ChatCapability::TextOnly) return {};
    visit.afterwards.push_back([&server = visit.server, session, name = request.Name, conversation] {
        const auto& all = server.conversations[conversation].listeners;
        // Everyone hears of the newcomer, he himself included; then he is told of each one who was
        // there before him.
        server.Push(all, NetworkKey::ParticipantChanged, NewsOf(*session, name, true));
        for (const auto& other : all) {
            if (other != session)
                server.Push(session, NetworkKey::ParticipantChanged, NewsOf(*other, name, true));
        }
    });
    return {};
}

void Leave(GameServer& server, const std::shared_ptr<Session>& session, const std::string& name) {
    // Copied, since the next line destroys the entry. The name must not refer to the key in the
    // map for the same reason.
    const auto [conversation, capability] = session->channels.at(name);
    session->channels.erase(name);
    auto& rest = server.conversations[conversation].listeners;
    std::erase(rest, session);
    if (capability == ChatCapability::AudioOnly)
        server.Push(rest, NetworkKey::ParticipantChanged, NewsOf(*session, name, false));
    // An empty conversation is dropped together with its count of turns. The reference to its
    // listeners is invalid from here on.
    if (rest.empty()) server.conversations.erase(conversation);
}

Respond LeaveChannel(const Visit& visit, const ChannelRequest& request) {
    if (visit.session->channels.contains(request.Name)) Leave(visit.server, visit.session, request.Name);
    return {};
}

/// Whoever writes more than a person can is refused until he has waited.
void TakeTurn(Turns& turns, DateTime now, double perSecond, double atOnce) {
    if (!turns.Take(now, perSecond, atOnce)) throw Refusal(Reason::CannotDoNow);
}

const std::string& JoinedConversation(const Visit& visit, const std::string& channel) {
    const auto& channels = visit.session->channels;
    const auto found = channels.find(channel);
    if (found == channels.end()) throw Refusal(Reason::NoRoom);
    return found->second.conversation;
}

/// Refuses whoever is no friend.
std::int64_t FriendNamed(const Visit& visit, const std::string& friendsId) {
    const auto other = visit.server.accounts.FindFriend(friendsId);
    const auto type =
        other ? visit.server.friends.Between(visit.account.Id, other->Id) : FriendRelationType::None;
    // An unknown player and one who is no friend get the same refusal.
    if (type != FriendRelationType::Friend) throw Refusal(Reason::UnknownPlayer);
    return other->Id;
}

ServiceMessageReply SendMessage(const Visit& visit, const ServiceMessage& request) {
    auto& server = visit.server;
    if (request.Text.empty() || request.Text.size() > longestText) throw Refusal(Reason::BadRequest);
    TakeTurn(visit.session->messages, server.Now(), messagesPerSecond, messagesAtOnce);
    ServiceMessageReply reply;
    auto& message = reply.Message;
    // The sender is taken from the account and not from the request. A named channel wins over a
    // recipient; with neither, JoinedConversation refuses the empty name.
    message = {.ChannelName = request.ChannelName,
               .RecipientId = request.ChannelName.empty() ? request.RecipientId : "",
               .SenderId = visit.account.PlayerId,
               .SenderName = visit.account.CurrentCharacter,
               .Text = request.Text};
    if (message.RecipientId.empty()) {
        const auto conversation = JoinedConversation(visit, message.ChannelName);
        auto& [listeners, turns] = server.conversations[conversation];
        constexpr std::size_t usual = 500;  // bytes
        // A text of 1200 bytes counts as 3 usual ones, so with 100 listeners it weighs 300 and
        // about 33 such messages a second may pass. The sender is a listener himself, so the
        // weight is not zero.
        const auto weight = listeners.size() * (1 + request.Text.size() / usual);
        const auto perSecond = deliveriesPerSecond / static_cast<double>(weight);
        // At least one message at once has to be possible: with 20,000 listeners the rate is 0.5,
        // and a limit of half a message would let nothing through.
        TakeTurn(turns, server.Now(), perSecond, std::max(perSecond, 1.0));
        server.chats.Add(conversation, message, server.Now());
        visit.afterwards.push_back([&server, conversation, message] {
            server.Push(server.conversations[conversation].listeners, NetworkKey::MessageReceived, message);
        });
    } else {
        const auto recipient = FriendNamed(visit, message.RecipientId);
        // Kept whether or not the recipient is online, so he can find it in the history later. His
        // session is looked up only when the message is pushed.
        server.chats.Add(DirectConversation(message.SenderId, message.RecipientId), message, server.Now());
        visit.afterwards.push_back([&server, recipient, message] {
            if (const auto session = server.FindOnline(recipient))
                server.Push(session, NetworkKey::MessageReceived, message);
        });
    }
    return reply;
}

ServiceMessageList TellHistory(const Visit& visit, const HistoryRequest& request) {
    auto& chats = visit.server.chats;
    const auto& player = visit.account.PlayerId;
    auto page = request;
    // A negative count becomes 0 and a large one 50.
    page.Count = std::clamp(request.Count, 0, longestPage);
    ServiceMessageList reply;
    if (!page.ChannelName.empty()) {
        // The history of a channel is open only to those who have joined it. That of two players
        // is always sought with the asker's own id, so nobody reads the talks of others.
        reply.Messages = chats.Last(JoinedConversation(visit, page.ChannelName), page);
    } else if (!page.PlayerId.empty()) {
        reply.Messages = chats.Last(DirectConversation(player, page.PlayerId), page);
    } else {
        reply.Messages = chats.LastDirect(player, page);
    }
    return reply;
}

UnreadSenders ListUnread(const Visit& visit) {
    UnreadSenders reply;
    reply.SenderIds = visit.server.chats.UnreadSenders(visit.account.PlayerId);
    return reply;
}

Respond MarkRead(const Visit& visit, const ReadRequest& request) {
    visit.server.chats.MarkRead(visit.account.PlayerId, request.SenderId);
    return {};
}

}  // namespace

// Each name is passed as a copy, because Leave erases the entry whose key it would otherwise refer
// to.
void LeaveChannels(GameServer& server, const std::shared_ptr<Session>& session) {
    while (!session->channels.empty()) Leave(server, session, std::string(session->channels.begin()->first));
}

void LeaveFormerRooms(GameServer& server, const std::shared_ptr<Session>& session) {
    // A copy, since Leave erases from the session's channels during the loop.
    const auto channels = session->channels;
    for (const auto& [name, channel] : channels) {
        // Works out anew what each channel would stand for now. After a change of room the result
        // is empty or has another Uuid, and the player leaves; world channels give the same name
        // and stay.
        if (ConversationOf(server, session->account, name, channel.capability) != channel.conversation)
            Leave(server, session, name);
    }
}

void AddChatRequests(RequestTable& requests) {
    requests.Add(NetworkKey::JoinChannel, JoinChannel);
    requests.Add(NetworkKey::LeaveChannel, LeaveChannel);
    requests.Add(NetworkKey::SendMessage, SendMessage);
    requests.Add(NetworkKey::ChatHistory, TellHistory);
    requests.Add(NetworkKey::UnreadMessages, ListUnread);
    requests.Add(NetworkKey::MarkMessagesRead, MarkRead);
}
