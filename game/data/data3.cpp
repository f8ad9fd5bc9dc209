#include "game/data/data3.h"

#include "engine/data/record.h"

RECORD(Data3, IsGetPrimaryInformation, PIID, SIID, RES, ResourceAssetId, ItemName, ItemDescription, IT,
       InventoryTab, MainItemType, IST, SubItemType, IsWeapon, ClassType, UT, UN, LastUN, TU, UL, DUR, G, LV,
       ED, ExpiredDayRemain, SEQ, LastSEQ, ISE, ISN, CE, CU, CS, ISS, PK, ISD, ISB, REXP, LastEnhanceEXP, RP,
       EnhancePluses, LastEnhancePluses, TargetExpNextLevel, CurrentExp, CurrentEnhanceLevel,
       LastEnhanceLevel, IsMaxEnhanceLevel, IsDeleted, IsNotDifined, RateInGachaBox,
       IsGetSecondaryInformation, BR, CD, DM, MS, FS, CR, CDM, SS, OC, RS, RE, SBC, DR, DF, DD, PLU,
       ItemPluses, PAR, ParameterWing, DT, DataSkillAndItem, ZT, ZV, ET, AV, WS, IsGetEnhanceInformation,
       EnhanceCondition, PI, NicknameCharacterShare)
