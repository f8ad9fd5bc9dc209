#pragma once

#include "engine/draw/texture.h"

/// The medal that so many star points bring.
Shared<Texture> MedalPicture(int starPoints);
