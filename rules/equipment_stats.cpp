/*
 * Sums the pluses of worn wings, rings and gems by name and reads the stats from the sums.
 */
#include "rules/equipment_stats.h"

EquipmentStats EquipmentStats::Of(const std::vector<Shared<ItemRecord>>& worn) {
    OrderedMap<std::string, int> sums;
    for (const auto& item : worn) {
        const auto type = item->MainItemType;
        if (type != MainItemType::Wings && type != MainItemType::Rings && type != MainItemType::Gems)
            continue;
        for (const auto& [name, amount] : item->ItemPluses) sums[name] += amount;
        // Each amount loses its fraction before it is added: two of 1.5 give 2, not 3.
        for (const auto& [name, amount] : item->EnhancePluses) sums[name] += static_cast<int>(amount);
    }
    // A name that nothing has given reads as 0.
    return {.health = sums["HP"] + sums["stamina"],
            .defence = sums["armor"],
            .healing = sums["cureQuantity"],
            .recovery = sums["recovery"],
            .piercing = sums["arp"]};
}
