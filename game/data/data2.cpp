/*
 * Lists the fields of skills, achievements and characters for RECORD, and gives a new character an
 * empty score. Creating that score needs the full type from match_result_records.h, as data2.h
 * merely declares it.
 */
#include "game/data/data2.h"

#include "engine/data/record.h"
#include "game/data/match_result_records.h"

RECORD(Data5, SID, LV, PSID, PK)
RECORD(Data23, rank, rankTop, rankType, achiveIcon)
RECORD(Data2, Id, N, CID, E, TargetExpNextLevel, CurrentExp, CurrentCharacterLevel, IsMaxCharacterLevel, TI,
       SR, IsHost, G, WS, IS, ES, AS, PS, SS, WIS, RIS, GS, AMS, RS, RO, SP, HP, WE, SE, Skills,
       TotalSkillPointRemain, IsBot, AV, ST, WST, ScoreLastBattle, IsNeedCheckInventoryDataFromServer,
       HighestLastRank, InventoryItemDatas, NumberInventorySlotActive, IndexVarnokStarPassed, VarnokStarPoint,
       VarnokStarRewardReceived, GetDataWeaponStatus)

Data2::Data2(std::uint8_t classId) : CID(classId), ScoreLastBattle(Share<ScoreRecord>()) {}
