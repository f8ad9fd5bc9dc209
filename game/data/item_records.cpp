/*
 * Names the fields of the item records to RECORD, in the order in which item_records.h declares
 * them.
 */
#include "game/data/item_records.h"

#include "engine/data/record.h"

RECORD(Data1, AID, NA, IT, SU, PL, LE, SE, SAI, DID, DN, INE, DU, IDE, IE, UT, U, ED, GR, ExpiredDayRemain)
RECORD(Data4, CON, STN, LUN, TLN, G)
RECORD(Data10, Id, PK)
RECORD(Data15, SSTID, GR, QU)
RECORD(Data16, WSID, CO, TI, OF, RO, SSTID, IDE, IE, GR, CC, PIID, PID)
RECORD(Data17, SSTID, GR, QU, PID)
