#pragma once

#include "engine/draw/texture.h"

using WeaponSkinRecord = struct Data16;

/// A pattern in the colours that it was painted with, so that skins of one pattern can be told apart. Throws
/// when they cannot be read.
Shared<Texture> PaintIcon(const WeaponSkinRecord& skin);
