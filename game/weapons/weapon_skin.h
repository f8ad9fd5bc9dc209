#pragma once

#include "engine/draw/material.h"
#include "game/data/item_records.h"

struct WeaponSkinTextureData;

/// The pattern that a skin is made of; none when there is no such pattern.
Shared<WeaponSkinTextureData> FindPattern(std::int64_t id);

/// Of a material, a file below content/: its _Skin_Map.
Shared<Texture> PatternPicture(const std::string& material);

/// The three colours of WeaponSkinRecord::CO. Throws when there are fewer.
std::array<Color, 3> ReadSkinColors(const std::string& text);

/// The skin that a player has painted, on a copy of the weapon's own template. Throws when its colours or its
/// rotation cannot be read.
Shared<Material> PaintSkin(const Material& original, const WeaponSkinRecord& skin,
                           const Shared<Texture>& pattern);

/// How a painted material looks, as records carry it: CO, TI, OF and RO.
WeaponSkinRecord LookOf(const Material& paint);
