#pragma once

#include "server/match.h"

/// Gives a player of a match between people what it has brought him, and writes it into his row of the
/// result.
void PayFighter(GameServer& server, GameMode mode, Fighter& fighter, const Respond53& result);
