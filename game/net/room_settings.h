#pragma once

#include "game/data/room_records.h"

/// The room is played in another mode or on another map, or has another password.
void TakeRoomSettings(RoomRecord& room, const RoomSettingsChangedNews& settings);
