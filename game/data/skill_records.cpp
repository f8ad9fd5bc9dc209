/*
 * Lists for RECORD the fields of the skill messages: what a player asks or reports, and the news
 * of heals, buffs, shock waves, machines and snares.
 */
#include "game/data/skill_records.h"

#include "engine/data/record.h"

RECORD(Request38, K)
RECORD(Request39, I, P)
RECORD(Request40, I, P, R)
RECORD(Request46, Id)
RECORD(Request34, W, I, N, SP)
RECORD(Request41, N, P)
RECORD(Respond56, SI, TC)
RECORD(Respond43, N)
RECORD(Respond44, N, E, P, A)
RECORD(Respond45, S, N, C)
RECORD(Respond57, N)
RECORD(Respond58, N)
RECORD(Respond59, N, HP)
RECORD(Respond60, AN, SN)
RECORD(Respond46, N, I, P, H, U)
RECORD(Respond48, N, HP, E, HE, OP)
RECORD(Respond39, N, I, E, SP, H)
RECORD(Respond47, N, I, P, R)
RECORD(Respond61, N, Id)
