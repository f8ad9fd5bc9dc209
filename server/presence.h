#pragma once

#include "server/game_server.h"

/// The room that a player is in, of people or with bots; none when he is in none.
Shared<RoomRecord> RoomOf(const GameServer& server, const Account& account);

/// What others see of a player who is signed in.
Shared<FriendPresence> PresenceOf(const GameServer& server, const Session& session);

/// Tells the friends who are there how the player is now, if they do not know it yet.
void TellFriends(GameServer& server, const std::shared_ptr<Session>& session);
/// Tells them that he has gone.
void TellFriendsOfEnd(GameServer& server, const Session& session);
/// Tells them, and who else has asked or was asked, that his account is about to end.
void TellFriendsOfDeletion(Visit& visit);
