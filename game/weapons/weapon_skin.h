#pragma once

#include "engine/draw/material.h"

struct Data16;

/// The skin that a player has painted, on a copy of the weapon's own template. Throws when its colours or its
/// rotation cannot be read.
Shared<Material> PaintSkin(const Material& original, const Data16& skin, const std::string& pattern);
