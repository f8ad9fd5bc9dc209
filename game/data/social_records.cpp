/*
 * Lists the members of each friends and chat record by name, in the order the header declares
 * them, so a member renamed or removed there has to be changed here too.
 */
#include "game/data/social_records.h"

#include "engine/data/record.h"

RECORD(Relationship, Type, MemberId, Presence)
RECORD(RelationshipList, Relationships)
RECORD(RelationshipReply, Relationship)
RECORD(PresenceRequest, Availability)
RECORD(ChannelRequest, Name, Capability)
RECORD(ServiceMessage, Id, ChannelName, RecipientId, SenderId, SenderName, Text, Time)
RECORD(ServiceMessageReply, Message)
RECORD(HistoryRequest, ChannelName, PlayerId, Count, Start, End)
RECORD(ServiceMessageList, Messages)
RECORD(UnreadSenders, SenderIds)
RECORD(ReadRequest, SenderId)
RECORD(ParticipantNews, ChannelName, PlayerId, Name, IsThere)
