#pragma once

#include "server/match.h"

using MatchResultNews = struct Respond53;

/// What a match does to the equipment that was worn in it.
void WearDown(Character& character);

/// Gives a player of a match between people what it has brought him in these seconds, and writes it into his
/// row of the result. Who is not there to see it is told when he comes back.
void PayFighter(GameServer& server, GameMode mode, Fighter& fighter, const MatchResultNews& result,
                double seconds, bool isThere);
