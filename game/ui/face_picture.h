#pragma once

#include "engine/draw/texture.h"
#include "game/data/data2.h"

/// The face of a hero, if his avatar is known.
Shared<Texture> FacePicture(std::int64_t avatar);
Shared<Texture> FacePicture(const CharacterRecord& player);
