#pragma once

#include "rules/catalogue.h"

inline constexpr int daysMailsAreKept = 30;

/// What a match brings, for a player with these points. Gold ends where the limit of the day is reached, and
/// the more matches a player has finished on a day, the less experience the next one brings.
MatchReward RewardForMatch(const Catalogue& catalogue, GameOverResult outcome, int points,
                           std::int64_t goldLeftToday, int matchesToday);
float ExperienceFactor(int matchesToday);
/// "1.5", as players are told of it; empty when there is nothing to boast of.
std::string ExperienceFactorText(int matchesToday);

/// One thing out of a crate; none when there is no such crate.
Shared<BoxContent> OpenBox(const Catalogue& catalogue, int box);

/// The bonuses of an enhanced item, as ItemRecord::RP holds them.
std::string EnhanceBonuses(const ItemRecord& item, int level);

int SellPrice(const ItemRecord& item);
int RepairPrice(const ItemRecord& item);

/// The least and the most experience that an item gains from materials: of their grades, and what they had
/// gained themselves. The two supplies raise one part each.
std::pair<int, int> EnhanceGain(int base, int transferred, bool hasStabilizer, bool hasTransfuser);
