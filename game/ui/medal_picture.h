#pragma once

#include "engine/draw/texture.h"
#include "game/data/protocol_enumerations.h"

/// The medal that so many star points bring.
Shared<Texture> MedalPicture(int starPoints);

/// What the first of a ranking is the best in, such as "Most wins"; empty when there is no such category.
std::string TitleOf(RankCategory category);
