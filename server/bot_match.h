#pragma once

#include "server/visit.h"

/// A match of one human and nine bots. His client plays it by itself; the server makes the room and tells who
/// begins where. The room is part of the account, so that it outlives this program.
void StartBotMatch(Visit& visit, GameMode mode);
