/*
 * Lists the fields of the mail, gift code, daily login and quest records for the record system,
 * with no logic of its own.
 */
#include "game/data/reward_records.h"

#include "engine/data/record.h"

// Members wrapped in Local are listed as well, such as Content in Data6 and DailyLoginReward in
// Respond81.
RECORD(Respond8, CT, IT, ItemInformationDatas)
RECORD(Data6, ID, SD, SJ, ST, IO, IT, IR, Content)
RECORD(Respond7, D)
RECORD(Request3, MId)
RECORD(Request4, MI, F)
RECORD(Respond9, Items, D, G, A, ST)
RECORD(Request8, C)
RECORD(Respond12, D, G, Items, A, ST)
RECORD(Respond81, IsEnd, Info, EventId, IsActive, StartTime, EndTime, Items, TD, DN, DR, DailyLoginReward)
RECORD(Request64, T)
RECORD(Respond82, I, G, D, F, A, ST)
RECORD(Data20, Item_Id, Item_Type, Sub_Type, Unit_Type, Unit, Order, Resource)
RECORD(Data21, SQID, SQDID, N, D, S, M, L, P, C, IT, ID, Condition, Parameter, IsNewQuest, GameModeBot,
       iconMode)
RECORD(Respond83, ITQ, SQIDS, NQD, Day)
RECORD(Request65, SQID)
RECORD(Respond84, I, G, D, F, ST, A)
RECORD(Respond85, ITQ, NewQuest)
RECORD(DailyQuestInfo, SQID, SQDID, P)
