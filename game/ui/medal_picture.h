#pragma once

#include "engine/draw/texture.h"
#include "game/data/data2.h"

/// The medal that so many star points bring.
Shared<Texture> MedalPicture(int starPoints);

/// What the first of a ranking is the best in, such as "Most wins"; empty when there is no such category.
std::string TitleOf(RankCategory category);

/// The picture for a place in a ranking; empty when there is none.
std::string MedalOf(const AchievementRecord& rank);
