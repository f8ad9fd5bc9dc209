/*
 * Lists for RECORD the fields of the messages about characters, their avatars, skills and
 * penances.
 */
#include "game/data/character_records.h"

#include "engine/data/record.h"

RECORD(Request14, CID, N, SX, AID)
RECORD(Respond18, P)
RECORD(Request15, N)
RECORD(Respond69, EF, ST)
RECORD(Request16, N)
RECORD(Request24, AID)
RECORD(Respond17, lstAvatar)
RECORD(Respond11, NPA, TPA, NPH, TPH)
RECORD(Request19, Skills)
RECORD(Respond19, Skills)
