#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/ordered_map.h"
#include "game/data/protocol_enumerations.h"

using ItemRecord = struct Data3;

// How item screens write what items do.

/// 12, 2.5: without idle zeros.
std::string NumberText(float value, int decimals = 7);
/// What matters for this kind of weapon, as keys of ItemRecord::EnhancePluses.
std::vector<std::string> WeaponStatKeys(SubItemType weapon);
/// A value of a weapon, and in brackets what enhancement adds to it; that is empty when there is no bonus.
struct StatText {
    std::string value, bonus, unit;

    std::string Plain() const { return value + (bonus.empty() ? "" : " " + bonus) + unit; }
    /// Only the bonus has the colour.
    std::string Colored(const std::string& color) const;
};
StatText GetStatText(const ItemRecord& item, const std::string& key, std::optional<float> bonus);
/// The bonus of this key; none when there is none.
std::optional<float> FindBonus(const OrderedMap<std::string, float>& bonuses, const std::string& key);
/// What a consumable heals, such as "20 HP/s"; empty when it heals nothing.
std::string GetRestoreText(const ItemRecord& item);
/// Of wings, in seconds; empty when it is not known.
std::string GetFlyingTimeText(const ItemRecord& item);
/// "Sub_Item_Type_SMG" in the player's language.
std::string GetSubTypeText(const ItemRecord& item);
/// The name of a bonus of rings and gems, such as "armor".
std::string GetBonusName(const std::string& key);
