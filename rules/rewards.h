#pragma once

#include "rules/catalogue.h"

/// What a match brings, for a player with these points. Gold ends where the limit of the day is reached.
MatchReward RewardForMatch(const Catalogue& catalogue, GameOverResult outcome, int points,
                           std::int64_t goldLeftToday);

/// One thing out of a crate; none when there is no such crate.
Shared<BoxContent> OpenBox(const Catalogue& catalogue, int box);

/// The bonuses of an enhanced item, as Data3::RP holds them.
std::string EnhanceBonuses(const Data3& item, int level);

int SellPrice(const Data3& item);
int RepairPrice(const Data3& item);
