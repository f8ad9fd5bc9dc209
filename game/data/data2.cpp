#include "game/data/data2.h"

#include "engine/data/record.h"

RECORD(Data5, SID, LV, PSID, PK)
RECORD(Data2, Id, N, CID, E, TargetExpNextLevel, CurrentExp, CurrentCharacterLevel, IsMaxCharacterLevel, TI,
       SR, IsHost, G, WS, IS, ES, AS, PS, SS, WIS, RIS, GS, AMS, RS, RO, SP, HP, WE, SE, Skills,
       TotalSkillPointRemain, IsBot, AV, ST, WST, ScoreLastBattle, IsNeedCheckInventoryDataFromServer,
       HighestLastRank, InventoryItemDatas, NumberInventorySlotActive, IndexVarnokStarPassed, VarnokStarPoint,
       VarnokStarRewardReceived, GetDataWeaponStatus)
