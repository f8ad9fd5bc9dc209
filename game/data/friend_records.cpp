/*
 * Gives RECORD the fields of a friend, of his presence, and of the messages that look friends up
 * or mark favourites; the replies list only what they add to Respond.
 */
#include "game/data/friend_records.h"

#include "engine/data/record.h"

RECORD(FriendActivity, Status, ListCharacterId, CharacterId, CharacterName, CharacterLevel, VarnokStarPoint)
RECORD(FriendPresence, Availability, LastSeen, Activity)
RECORD(Data19, DataType, OnFriendTypeChanged, UID, FI, FN, CL, PN, PC, LS, LL, LO, IsOnline, AT,
       AvatarTexture, FBI, CurrentCharacterLevel, OnPresenceChanged, CurrentPresence, OnDataChanged)
RECORD(Request9, FI, FN, FBI, AT)
RECORD(Request10, LFI)
RECORD(Request63, LFI)
RECORD(Respond13, FRS, CR)
RECORD(Request12, S, T, P)
RECORD(Respond14, FRS)
RECORD(Request11, CR, F)
