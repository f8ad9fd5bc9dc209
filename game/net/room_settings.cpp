/*
 * Applies changed settings to a room, setting the mode first because the start score, kept in the
 * record and in SessionData, is worked out from it.
 */
#include "game/net/room_settings.h"

#include "game/core/session_data.h"
#include "game/data/remote_config_manager.h"
#include "rules/game_modes.h"

void TakeRoomSettings(RoomRecord& room, const RoomSettingsChangedNews& settings) {
    room.M = settings.GID;
    room.UpdateGameMode();
    room.MId = settings.MID;
    room.Password = settings.PS;
    SessionData::StartScoreText = room.SC =
        ScoringOf(room.GameMode, *RemoteConfigManager::Config).StartText();
}
