#pragma once

#include "engine/draw/texture.h"
#include "game/data/protocol_enumerations.h"

/// A mode has a list of maps, and knows each by its place there.
bool HasMap(GameMode mode, int index);
std::string MapName(GameMode mode, int index);         // empty when there is no such map
Shared<Texture> MapPicture(GameMode mode, int index);  // none then
