#include "game/data/account_records.h"

#include "engine/data/record.h"

RECORD(Request0, DID, Pf)
RECORD(Respond1, SR, PK)
RECORD(Respond3, Ss, SD)
RECORD(Request1, PID, N)
RECORD(Respond5, Un, Pw)
RECORD(Request50, Ss, Un, Pw, N, CK)
RECORD(Respond6, Ss, GM, P, TId, FId, FN, GId, GN, CId, CN, FRId, UId, EF, AId, AN, ITE, LP, LR, TPA, TPH, DR,
       DN)
RECORD(Request2, FID, FBN, GGID, GGN, GCID, GCN, AID, AN)
RECORD(Respond4, T)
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
