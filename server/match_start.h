#pragma once

#include "server/game_server.h"

// What clients are told before a match, whether people or bots play in it.

inline constexpr double secondsUntilStart = 10;  // for loading the map

std::int64_t UnixMilliseconds(DateTime moment);

/// "x/y/z", as places are sent; false: it is none.
bool ReadPlace(std::string_view text, Vec3& place);

/// When the match begins, which its record then says.
void SetStart(RoomRecord& room, DateTime start);

/// Where a player of the room begins, as it is sent.
std::string PlaceOf(const RoomRecord& room, const RoomPlayerRecord& player);

/// The countdown and the places of all players.
void TellStart(GameServer& server, const GameServer::Sessions& players, const RoomRecord& room);
/// The same for one who does not know the room yet. Each room record makes a client forget where the players
/// are, therefore it comes first.
void TellRoomAndStart(GameServer& server, const std::shared_ptr<Session>& session, const RoomRecord& room,
                      const RoomPlayerRecord& player);
