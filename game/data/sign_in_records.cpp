/*
 * Lists for RECORD the fields of the handshake, device session, sign-in and login messages,
 * requests and replies alike.
 */
#include "game/data/sign_in_records.h"

#include "engine/data/record.h"

RECORD(Request0, DID, Pf)
RECORD(Respond1, SR, PK)
RECORD(Respond3, Ss, SD)
RECORD(Request1, PID, N)
RECORD(Respond5, Un, Pw)
RECORD(Request50, Ss, Un, Pw, N, CK)
RECORD(Respond6, Ss, GM, P, TId, FId, FN, GId, GN, CId, CN, FRId, UId, EF, AId, AN, ITE, LP, LR, TPA, TPH, DR,
       DN, MG)
