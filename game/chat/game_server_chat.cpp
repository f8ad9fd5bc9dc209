/*
 * Carries the chat over the game's own connection: requests go out through AskServer, and messages
 * and news of participants come in through listeners. lastHeard is the time of the newest message
 * known. After a new login CatchUp joins the channels again and asks for what came later, while
 * isCatchingUp makes OnMessage put new messages into heldBack. Then both are sorted and passed to
 * Hear, which tells the directed messages from those of channels. Login has to come first, as
 * messages are ignored before it.
 */
#include "game/chat/game_server_chat.h"

#include "game/data/sign_in_records.h"
#include "game/data/social_records.h"
#include "game/net/ask_server.h"

COMPONENT(GameServerChat)

void GameServerChat::OnStarted() {
    const auto& session = NetworkManager::Instance;
    session->AddMessageListener(NetworkKey::Login, {this, &GameServerChat::OnLogin});
    session->AddMessageListener(NetworkKey::MessageReceived, {this, &GameServerChat::OnMessage});
    session->AddMessageListener(NetworkKey::ParticipantChanged,
                                {this, &GameServerChat::OnParticipantChanged});
}

// ---- The session, which is that of the game

Task<> GameServerChat::Initialize() { co_return; }

// Asks nothing of the server, as the game is logged in already. The state is set before loggedIn
// is raised, so its listeners find it ready, and lastHeard starts now so that catching up does not
// reach back before the login.
Task<> GameServerChat::Login(std::string playerId, std::string) {
    this->playerId = std::move(playerId);
    isLoggedIn = true;
    isCatchingUp = false;
    heldBack.clear();
    lastHeard = NetworkManager::GetServerTime();
    loggedIn();
    co_return;
}

Task<> GameServerChat::LeaveAllChannels() {
    // Takes the first channel anew each time, because LeaveChannel erases it and an iterator would
    // be lost. It erases before asking the server, so the loop ends even when requests fail.
    while (!channels.empty()) {
        const auto leaving = LeaveChannel(channels.begin()->first);
        co_await leaving;
    }
}

Task<> GameServerChat::Logout() {
    isLoggedIn = false;
    loggedOut();
    co_return;
}

void GameServerChat::OnLogin(int, const std::string& json) {
    // One microsecond later leaves out the message heard last: after one at 10.000000 it asks from
    // 10.000001.
    if (isLoggedIn && FromJson<Respond>(json).EC == 0) CatchUp(lastHeard + TimeSpan::FromMicroseconds(1));
}

/// Until all is there: a new line may still be slow. When it breaks again, the next login catches up.
Task<> GameServerChat::CatchUp(DateTime since) {
    constexpr int mostMessages = 50;  // of each conversation
    // A copy, because channels may be joined or left during the waits below.
    const auto joined = channels;
    std::vector<ServiceMessage> missed;
    isCatchingUp = true;
    try {
        for (const auto& [name, capability] : joined) {
            if (!IsActive(name)) continue;  // left meanwhile
            const auto joining = JoinAgain(name, capability);
            const bool isThere = co_await joining;
            if (!isThere || capability == ChatCapability::AudioOnly) continue;
            const auto asking = GetHistory({.ChannelName = name, .Count = mostMessages, .Start = since});
            const auto page = co_await asking;
            missed.insert(missed.end(), page.begin(), page.end());
        }
        const auto asking = GetHistory({.Count = mostMessages, .Start = since});
        const auto directed = co_await asking;
        missed.insert(missed.end(), directed.begin(), directed.end());
    } catch (const RequestFailure& failure) {
        // Starts over from the same time; what was gathered here is dropped, so nothing is
        // doubled. On leaving unanswered, isCatchingUp stays true and messages are held back until
        // a later pass ends. Other failures go on and show what has come so far.
        if (failure.code == NetworkManager::ServerNotRespondCode) CatchUp(since);
        if (NetworkManager::IsUnanswered(failure.code)) co_return;
    }
    isCatchingUp = false;
    // A message may be both in a page and held back. VivoxManager::IsInLog knows such a second one
    // by its MessageId.
    missed.insert(missed.end(), heldBack.begin(), heldBack.end());
    heldBack.clear();
    std::ranges::sort(missed, {}, &ServiceMessage::Time);
    for (const auto& message : missed) {
        if (message.Time >= since) Hear(message);
    }
}

/// False: the room is gone.
Task<bool> GameServerChat::JoinAgain(std::string name, ChatCapability capability) {
    try {
        const auto asking = AskServer(NetworkKey::JoinChannel, ChannelRequest{name, capability});
        co_await asking;
        co_return true;
    } catch (const RequestFailure& failure) {
        // Without an answer nobody knows whether the room is gone, so CatchUp decides. A clear
        // refusal removes the channel as if the player had left it.
        if (NetworkManager::IsUnanswered(failure.code)) throw;
    }
    channels.erase(name);
    RemoveParticipants(name);
    channelLeft(name);
    co_return false;
}

// ---- Channels

Task<> GameServerChat::JoinChannel(std::string name, ChatCapability capability) {
    const auto asking = AskServer(NetworkKey::JoinChannel, ChannelRequest{name, capability});
    co_await asking;
    // Reached only when the server has agreed; a failure throws before the channel is noted or
    // announced.
    channels[name] = capability;
    channelJoined(name);
}

Task<> GameServerChat::LeaveChannel(std::string name) {
    // Forgotten before the server is asked, so that a catch-up starting meanwhile does not join it
    // again.
    channels.erase(name);
    RemoveParticipants(name);
    try {
        const auto asking = AskServer(NetworkKey::LeaveChannel, ChannelRequest{name});
        co_await asking;
    } catch (const RequestFailure&) {  // it has forgotten the player
    }
    channelLeft(name);
}

// ---- Texts

Task<std::string> GameServerChat::SendToChannel(std::string name, std::string text) {
    const auto asking = AskServer(NetworkKey::SendMessage,
                                  ServiceMessage{.ChannelName = std::move(name), .Text = std::move(text)});
    const auto reply = co_await asking;
    co_return reply.Message.Id;
}

Task<std::string> GameServerChat::SendToPlayer(std::string id, std::string text) {
    // Taken before sending: other messages may move lastHeard past the time of this one while the
    // reply is awaited.
    const auto before = lastHeard;
    try {
        const auto asking = AskServer(NetworkKey::SendMessage,
                                      ServiceMessage{.RecipientId = std::move(id), .Text = std::move(text)});
        const auto reply = co_await asking;
        co_return reply.Message.Id;
    } catch (const RequestFailure& failure) {
        const bool mayHaveArrived = failure.code == NetworkManager::ServerNotRespondCode;
        // The message may have arrived though the reply was lost, and catching up brings it back
        // if so. The caller still gets the failure.
        if (mayHaveArrived && !isCatchingUp) CatchUp(before + TimeSpan::FromMicroseconds(1));
        throw;
    }
}

Task<std::vector<ServiceMessage>> GameServerChat::GetHistory(HistoryRequest request) {
    const auto asking = AskServer(NetworkKey::ChatHistory, std::move(request));
    // The page is ordered by time, so its last message is the newest.
    const auto page = co_await asking;
    // What came before these, and is not shown with them, is no news after a lost connection.
    if (!isCatchingUp && !page.Messages.empty()) lastHeard = std::max(lastHeard, page.Messages.back().Time);
    co_return page.Messages;
}

Task<std::vector<std::string>> GameServerChat::GetUnreadSenders() {
    const auto asking = AskServer(NetworkKey::UnreadMessages);
    const auto reply = co_await asking;
    co_return reply.SenderIds;
}

Task<> GameServerChat::MarkRead(std::string sender) {
    try {
        const auto asking = AskServer(NetworkKey::MarkMessagesRead, ReadRequest{std::move(sender)});
        co_await asking;
    } catch (const RequestFailure&) {  // he sees them again after a lost connection
    }
}

void GameServerChat::OnMessage(int, const std::string& json) {
    if (!isLoggedIn) return;
    const auto message = FromJson<ServiceMessage>(json);
    isCatchingUp ? heldBack.push_back(message) : Hear(message);
}

void GameServerChat::Hear(const ServiceMessage& message) {
    // Never goes back, even when an older message is heard late.
    lastHeard = std::max(lastHeard, message.Time);
    message.ChannelName.empty() ? directedMessageReceived(message) : channelMessageReceived(message);
}

// ---- Who could be heard

void GameServerChat::OnParticipantChanged(int, const std::string& json) {
    const auto news = FromJson<ParticipantNews>(json);
    const auto known = std::ranges::find_if(participants, [&](const auto& each) {
        return each->ChannelName == news.ChannelName && each->PlayerId == news.PlayerId;
    });
    // News of what is known already changes nothing: somebody added twice, or removed without
    // having been there.
    if (news.IsThere == (known != participants.end())) return;
    if (news.IsThere) {
        const auto participant = Share<ChatParticipant>();
        participant->ChannelName = news.ChannelName;
        participant->PlayerId = news.PlayerId;
        participant->DisplayName = news.Name;
        participant->IsSelf = news.PlayerId == playerId;
        participants.push_back(participant);
        participantAdded(participant);
    } else {
        // Keeps the participant alive for the event, as erasing makes the iterator invalid.
        const auto participant = *known;
        participants.erase(known);
        participantRemoved(participant);
    }
}

void GameServerChat::RemoveParticipants(const std::string& channel) {
    // Runs over a copy, because the loop erases from the list itself.
    for (const auto& participant : std::vector(participants)) {
        if (participant->ChannelName != channel) continue;
        std::erase(participants, participant);
        participantRemoved(participant);
    }
}
