/*
 * Lists for RECORD the fields of a bot profile and its hit chances.
 */
#include "game/data/bot_level_data.h"

#include "engine/data/record.h"

RECORD(HPRD, WT, HPR)
RECORD(BotLevelData, Lv, NM, ARMN, ARMX, HT, HMPD, EHP, EHPP, ET, RHPP, RT, GRPT, HPRD, ASMN, ASMX, EMN, EMX,
       ES)
