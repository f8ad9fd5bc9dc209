#pragma once

#include <map>

#include "engine/data/any.h"
#include "game/data/data2.h"
#include "game/data/ranking_records.h"
#include "game/data/room_records.h"

/// What popups are opened with, by their names.
extern std::map<std::string, Any> records;

/// Whose lobby it is.
Shared<CharacterRecord> MakePlayer();

/// Everything else that screens show: his things, the shop, a room, events, and a match that he has won.
void FillSession();

/// A ranking with the player at this place.
std::vector<Shared<RankingPlaceRecord>> Places(int own);

/// Open ones, full ones, and those that play.
std::vector<Shared<ListedRoomRecord>> ListedRooms();

/// What goes on when this popup comes. Some close at once when it is something else.
void Prepare(const std::string& popup);
