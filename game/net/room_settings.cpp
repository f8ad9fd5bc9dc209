#include "game/net/room_settings.h"

#include "engine/data/text.h"
#include "game/core/session_data.h"
#include "game/data/remote_config_manager.h"

void TakeRoomSettings(Respond29& room, const Respond79& settings) {
    room.M = settings.GID;
    room.UpdateGameMode();
    room.MId = settings.MID;
    room.Password = settings.PS;
    const auto score = std::to_string(
        room.GameMode == GameMode::CONTENTION_PRACTICE ? RemoteConfigManager::Config->THCZTW : 0);
    SessionData::StartScoreText = room.SC = Join(score, "-", score);
}
