#pragma once

#include "engine/data/date_time.h"

/// What players send each other, as JSON.
struct ChatMessage {
    std::string UserName;
    std::string CharacterName;
    int ClassId = 1;
    std::string DirectMessageChannel;  // of the two players; empty in a channel
    int MessageType = 0;
    std::string Message;
    std::string AvatarType;
};

/// A message that was received, or that the player has sent to somebody.
struct ChatLogEntry {
    std::string SenderId;
    std::string RecipientId;
    std::string SenderName;
    std::string ChannelName;
    ChatMessage Message;
    bool FromSelf = false;
    DateTime Time;  // UTC
    std::string Language;
    std::string MessageId;
    bool IsRead = false;
    bool IsNotSent = false;  // the service has refused it, or was not there
};

/// The newest first.
using ChatLog = Shared<std::vector<Shared<ChatLogEntry>>>;
