#pragma once

#include "engine/draw/texture.h"
#include "game/data/ranking_records.h"

// What the places of the race and of the rankings bring, as their boards show it.

using RewardList = std::vector<Shared<PrizeRecord>>;

/// Of a place. The bands are known by their first place; a place outside all of them gets the last one's.
RewardList FindRewards(const RankingConfigReply::PlaceRewards& bands, int rank);
/// Of a place in a ranking; none while the rankings bring nothing.
RewardList FindRewards(RankingPeriod period, RankCategory category, int rank);

/// How much room the score of the first place takes: 0 to 2. All rows of a board are laid out alike.
int ScoreLayout(int firstScore);
/// The same of its reward: 0 a long amount, 1 a short one, -1 none.
int RewardLayout(const RewardList& firstRewards);

/// Money has pictures of its own.
Shared<Texture> PictureOf(const PrizeRecord& reward, const Shared<Texture>& gold, const Shared<Texture>& gem);
/// How much it is. The format is for things that are counted.
std::string AmountOf(const PrizeRecord& reward, std::string_view counted);
bool IsMoney(const PrizeRecord& reward);
