/*
 * Decides from an item's record alone where it can be worn and whether it can be used up in
 * matches, shared or sold.
 */
#include "rules/equipment.h"

bool IsUsedInMatches(const ItemRecord& item) {
    return item.SubItemType == SubItemType::First_Aid_Kit || item.SubItemType == SubItemType::Medicine ||
           item.SubItemType == SubItemType::Food || item.SubItemType == SubItemType::Support_Gameplay;
}

bool FitsPlace(const ItemRecord& item, int place) {
    switch (item.MainItemType) {
        case MainItemType::Weapons:
            return place >= 1 && place <= lastHandPlace;
        case MainItemType::Items:
            // Other things of this type fit no place at all.
            return place >= 1 && place <= lastHandPlace && IsUsedInMatches(item);
        case MainItemType::Armors:
            return place == armorPlace;
        case MainItemType::Wings:
            return place == wingPlace;
        case MainItemType::Rings:
            return place == firstRingPlace || place == lastRingPlace;
        default:
            return false;
    }
}

bool IsShareable(const ItemRecord& item) {
    const bool isEquipment =
        item.MainItemType == MainItemType::Weapons || item.MainItemType == MainItemType::Wings ||
        item.MainItemType == MainItemType::Rings || item.MainItemType == MainItemType::Gems;
    // Armour is not in the list, so it stays with its character whatever its grade.
    return isEquipment && item.G >= 2;
}

bool IsSellable(const ItemRecord& item) {
    // Grade counts for weapons alone: a ring with G of 1 can be sold, such a weapon cannot.
    return !item.ISD && (item.MainItemType != MainItemType::Weapons || item.G > 1);
}
