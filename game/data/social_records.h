#pragma once

#include "game/data/friend_records.h"
#include "game/data/message_key.h"

// What the friends service and the chat service say. Players are named by their ids there. The JSON of
// records that have times holds them, unlike that of the other messages.

/// How somebody stands to the player: a friend, or one of the two kinds of requests.
struct Relationship {
    static constexpr bool hasTimes = true;

    FriendRelationType Type = {};
    std::string MemberId;
    Shared<FriendPresence> Presence;
};

/// All friends and open requests of the player.
struct RelationshipList : Respond {
    static constexpr bool hasTimes = true;

    std::vector<Relationship> Relationships;
};

/// The request as it was taken down.
struct RelationshipReply : Respond {
    static constexpr bool hasTimes = true;

    ::Relationship Relationship;
};

/// How the player wants to be seen by his friends.
struct PresenceRequest {
    ::Availability Availability = {};
};

ENUM(ChatCapability, TextOnly, AudioOnly)

/// A channel of the chat to enter or to leave.
struct ChannelRequest {
    std::string Name;
    ChatCapability Capability = {};
};

/// A text that was sent to a channel, or to one player; the other one of the two is empty.
struct ServiceMessage {
    static constexpr bool hasTimes = true;

    std::string Id;
    std::string ChannelName;
    std::string RecipientId;
    std::string SenderId;
    std::string SenderName;
    std::string Text;
    DateTime Time;
};

/// The text as the others get it.
struct ServiceMessageReply : Respond {
    static constexpr bool hasTimes = true;

    ServiceMessage Message;
};

/// Asks for the last messages between two moments, without the second one; either may be left out. Neither a
/// channel nor a player: those of all direct conversations.
struct HistoryRequest {
    std::string ChannelName;
    std::string PlayerId;
    int Count = 0;
    DateTime Start;
    DateTime End;
};

struct ServiceMessageList : Respond {
    static constexpr bool hasTimes = true;

    std::vector<ServiceMessage> Messages;  // the oldest first
};

/// Who has written to the player what he has not read yet.
struct UnreadSenders : Respond {
    std::vector<std::string> SenderIds;
};

/// The player has read all that this one has written to him.
struct ReadRequest {
    std::string SenderId;
};

/// Somebody has come into a channel for voices, or has left it.
struct ParticipantNews {
    std::string ChannelName;
    std::string PlayerId;
    std::string Name;
    bool IsThere = false;
};

namespace NetworkKey {
// The friends service
inline constexpr MessageKey<FriendListRequest, RelationshipList> Relationships{400};
inline constexpr MessageKey<Relationship, RelationshipReply> AddFriend{401};
inline constexpr MessageKey<Relationship, Respond> RemoveRelationship{402};
inline constexpr MessageKey<PresenceRequest, Respond> SetPresence{403};
// pushes
inline constexpr MessageKey<void, Relationship> RelationshipAdded{404};
inline constexpr MessageKey<void, Relationship> RelationshipRemoved{405};
inline constexpr MessageKey<void, Relationship> PresenceChanged{406};

// The chat service
inline constexpr MessageKey<ChannelRequest, Respond> JoinChannel{420};
inline constexpr MessageKey<ChannelRequest, Respond> LeaveChannel{421};
inline constexpr MessageKey<ServiceMessage, ServiceMessageReply> SendMessage{422};
inline constexpr MessageKey<HistoryRequest, ServiceMessageList> ChatHistory{423};
inline constexpr MessageKey<void, UnreadSenders> UnreadMessages{426};
inline constexpr MessageKey<ReadRequest, Respond> MarkMessagesRead{427};
// pushes
inline constexpr MessageKey<void, ServiceMessage> MessageReceived{424};
inline constexpr MessageKey<void, ParticipantNews> ParticipantChanged{425};
}  // namespace NetworkKey
