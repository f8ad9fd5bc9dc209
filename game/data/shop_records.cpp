/*
 * Lists for RECORD the fields of the shop's offers, purchases and box contents.
 */
#include "game/data/shop_records.h"

#include "engine/data/record.h"

// Plain numbers and their enum counterparts are listed as separate fields: SS beside ShopTab, DT
// beside Type.
RECORD(Data7, ID, SID, RES, ResourceAssetId, IT, IST, G, CU, PR, UT, UN, SS, ShopTab, RP, DI, RN, IR, ST, ET,
       RD, AC, FR, RO, DT, Type, LI, lobbyBackground, shopBackground, iconBackground, QT, lastQT, LB,
       GoldGemPackIconIndex, ItemsInBox, Information)
RECORD(Respond68, Items, ShopItems, NumberItemFreeInShop)
RECORD(Request48, I, RC)
RECORD(Data8, Id, Type, Quantity, UnitType, Grade, Resource)
RECORD(Respond15, I, G, D, F, L, AV, ST)
RECORD(Request13, Id)
RECORD(Data9, SID, R, RES, UT, UN, G, IT)
RECORD(Respond16, Id, I, ItemsInBox)
