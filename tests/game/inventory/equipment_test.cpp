/*
 * Checks how a list of worn records is tidied and compared. Worn builds a usable record,
 * TidyEquipment counts, limits and drops such records and hands back those that stay, and Ids
 * turns that list into text such as "20 7 ", so that one comparison covers both choice and order.
 * IsSameEquipment is then tried on lists that differ in one respect.
 */
#include "game/inventory/equipment.h"

#include <gtest/gtest.h>

namespace {

using Items = std::vector<Shared<ItemRecord>>;

constexpr auto weapon = MainItemType::Weapons, thing = MainItemType::Items, ring = MainItemType::Rings,
               wing = MainItemType::Wings;

Shared<ItemRecord> Worn(MainItemType type, int kind, int id, int place, int units = 1) {
    const auto item = Share<ItemRecord>();
    item->MainItemType = type;
    item->SIID = kind;
    item->PIID = id;
    item->PK = place;
    item->ISE = true;
    item->UT = type == thing ? 3 : 2;
    item->UN = units;
    item->DUR = 50;
    return item;
}

std::string Ids(const Items& items) {
    std::string ids;
    for (const auto& item : items) ids += std::to_string(item->PIID) + " ";
    return ids;
}

TEST(Equipment, AllStacksOfAKindAreOne) {
    const auto first = Worn(thing, 93, 7, 3, 3), second = Worn(thing, 93, 9, 3, 2);
    const auto sent = TidyEquipment({second, Worn(weapon, 1, 20, 1), first});
    EXPECT_EQ(Ids(sent), "20 7 ");
    // The 3 units of record 7 and the 2 of record 9 add up to 5, kept on the record that stays.
    EXPECT_EQ(first->TU, 5);
    TidyEquipment(sent);
    EXPECT_EQ(first->TU, 3) << "it is counted anew each time";
}

TEST(Equipment, NobodyCarriesMoreThanHeCan) {
    Items all;
    for (int i = 1; i <= 4; ++i) all.push_back(Worn(weapon, i, i, i));
    for (int i = 5; i <= 8; ++i) all.push_back(Worn(thing, i, i, i));
    for (int i = 11; i <= 13; ++i) all.push_back(Worn(ring, i, i, 11));
    for (int i = 21; i <= 22; ++i) all.push_back(Worn(wing, i, i, 10));
    // Three weapons, three things, two rings and one wing stay, the earliest of the list in each
    // group.
    EXPECT_EQ(Ids(TidyEquipment(all)), "1 2 3 5 6 7 11 12 21 ");
}

TEST(Equipment, WhatCannotBeUsedIsTakenOff) {
    const auto broken = Worn(weapon, 1, 1, 1), used = Worn(thing, 2, 2, 2, 0), over = Worn(ring, 3, 3, 11),
               nowhere = Worn(wing, 4, 4, 0), fine = Worn(weapon, 5, 5, 3);
    broken->DUR = 0;
    over->UT = 4;
    over->ED = "2001-01-01 00:00:00";
    EXPECT_EQ(Ids(TidyEquipment({broken, used, over, nowhere, fine})), "5 ");
    // The used up record is left out: its ISE is not settled here.
    for (const auto& item : {broken, over, nowhere}) EXPECT_FALSE(item->ISE) << item->PIID;
    for (const auto& item : {broken, used, over}) EXPECT_EQ(item->PK, 0) << item->PIID;
}

TEST(Equipment, IsComparedWithWhatTheServerHas) {
    const auto known = Worn(thing, 93, 7, 3), gun = Worn(weapon, 1, 20, 1);
    known->TU = 5;
    const auto mine = Worn(thing, 93, 7, 3), sameGun = Worn(weapon, 1, 20, 1);
    mine->TU = 5;
    sameGun->TU = 9;  // weapons are not counted
    // The two lists are in opposite order, which must not matter.
    EXPECT_TRUE(IsSameEquipment({mine, sameGun}, {gun, known}));
    mine->TU = 4;
    EXPECT_FALSE(IsSameEquipment({mine, sameGun}, {gun, known}));
    mine->TU = 5;
    mine->PK = 4;
    EXPECT_FALSE(IsSameEquipment({mine, sameGun}, {gun, known}));
    EXPECT_FALSE(IsSameEquipment({}, {gun}));
}

}  // namespace
