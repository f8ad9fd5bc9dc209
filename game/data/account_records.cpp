/*
 * Lists for RECORD the fields of the account link request and the server time reply.
 */
#include "game/data/account_records.h"

#include "engine/data/record.h"

RECORD(Request2, FID, FBN, GGID, GGN, GCID, GCN, AID, AN)
RECORD(Respond4, T)
