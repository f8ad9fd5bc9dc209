#pragma once

#include "engine/draw/texture.h"
#include "game/data/item_icon_data.h"

using CharacterRecord = struct Data2;
using ItemRecord = struct Data3;

/// The icon of an item. A weapon that wears a skin is seen in its paint, as soon as its model is loaded.
Shared<Texture> ItemIcon(const ItemRecord& item);
/// Calls back when the model of a painted weapon that lacked it has come: its icon is another one then.
void AwaitPaint(const ItemRecord& item, ItemIconData::PrefabCallback redraw);

/// The same of what a player kills with: a weapon by its kind, a skill by its number below 0. None: neither.
Shared<Texture> WeaponIcon(const CharacterRecord& player, int kind);
