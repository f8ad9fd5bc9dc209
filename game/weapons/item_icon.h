#pragma once

#include "engine/draw/texture.h"

struct Data2;
struct Data3;

/// The icon of an item. A weapon that wears a skin is seen in its paint, as soon as its model is loaded.
Shared<Texture> ItemIcon(const Data3& item);

/// The same of a weapon in the hands of a player, by its kind.
Shared<Texture> WeaponIcon(const Data2& player, int kind);
