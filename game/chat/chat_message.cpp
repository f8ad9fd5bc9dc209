/*
 * Names the fields with which a ChatMessage is read from JSON.
 */
#include "game/chat/chat_message.h"

#include "engine/data/record.h"

RECORD(ChatMessage, UserName, CharacterName, ClassId, DirectMessageChannel, MessageType, Message, AvatarType)
