#pragma once

#include "engine/draw/texture.h"

using CharacterRecord = struct Data2;
using ItemRecord = struct Data3;

/// The icon of an item. A weapon that wears a skin is seen in its paint, as soon as its model is loaded.
Shared<Texture> ItemIcon(const ItemRecord& item);

/// The same of what a player kills with: a weapon by its kind, a skill by its number below 0. None: neither.
Shared<Texture> WeaponIcon(const CharacterRecord& player, int kind);
