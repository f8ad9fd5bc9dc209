#include "game/data/ranking_records.h"

#include "engine/data/record.h"

RECORD(Data22, rank, characterID, characterName, score, isLocalPlayerAdded)
RECORD(Data23, rank, rankTop, rankType, achiveIcon)
RECORD(Data24, rankTop, rankType, lstPlayer, rank)
RECORD(Data25, itemId, itemType, subType, unitType, unit, resource)
RECORD(Data26, rank, rankTop, rankType, lstReward)
RECORD(Data27, maxRank, rankType, timeStart, timeEnd)
RECORD(Data28, rank, characterID, characterName, score, sysAvatarId)
RECORD(Data29, rank, raceType, lstReward)
RECORD(Data30, raceType, pointTarget, dateStart, dateEnd, timeStart, timeEnd, feeJoin)
RECORD(Data31, raceType, playerRaces, playerNameJoined)
RECORD(Request17, T)
RECORD(Respond20, P, R)
RECORD(Respond21, I, G, D, F, A, ST)
RECORD(Request67, rankTop, rankType)
RECORD(Respond87, lstPreviousRank)
RECORD(Respond88, lstData)
RECORD(Respond89, lstData, localPlyer, sysAvatarId, rankType)
RECORD(Respond90, lstConfig, lstConfigRankDetail, outTopDaily, outTopWeekly, outTopMonthly, timeStartDaily,
       timeEndDaily, timeStartWeekly, timeEndWeekly, timeStartMonthly, timeEndMonthly, maxRankDaily,
       maxRankWeekly, maxRankMonthly, rewardsConfig)
RECORD(Request68, raceType)
RECORD(Respond91, lstConfig, lstConfigRaceDetail, currentRaceType, dateStartRace, dateEndRace, timeStart,
       timeEnd, targetPoint, feeJoinRace, rewardsConfig)
RECORD(Respond92, data, rank)
RECORD(Respond93, lstData, rank)
RECORD(Respond94, gold)
