#pragma once

#include <map>
#include <string>

#include "game/data/match_state_records.h"

/// What one device shows of a match: "Ada weapon" = "2". Places are "x/y/z".
using MatchView = std::map<std::string, std::string>;

MatchView SeeMatch();
/// Where the screen of this device says something else than what it knows.
MatchView SeeFaultsOfScreen();
/// Of a match that is over; nothing for those who were not there.
MatchView SeeResult();
/// The same words, as far as the server knows them.
MatchView ViewOf(const MatchStateReply& state);

std::string ToText(const MatchView& view);
MatchView ReadView(std::string_view text);

/// Numbers may differ a little.
bool IsSame(std::string_view one, std::string_view other);
