#pragma once

#include "server/game_server.h"

/// For one who goes.
void LeaveChannels(GameServer& server, const std::shared_ptr<Session>& session);
/// For one whose room or team has changed: he no longer hears the ones before.
void LeaveFormerRooms(GameServer& server, const std::shared_ptr<Session>& session);
