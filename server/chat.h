#pragma once

#include "server/game_server.h"

/// For one who goes.
void LeaveChannels(GameServer& server, const std::shared_ptr<Session>& session);
