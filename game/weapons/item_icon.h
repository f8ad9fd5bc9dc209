#pragma once

#include "engine/draw/texture.h"

struct Data3;

/// The icon of an item. A weapon that wears a skin is seen in its paint, as soon as its model is loaded.
Shared<Texture> ItemIcon(const Data3& item);
