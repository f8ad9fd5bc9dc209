/*
 * Names to RECORD the fields of what is exchanged around a match: the requests of a player, the
 * replies and pushes about hits, movement, spawns and zones, and the results with their rewards.
 * The message numbers that most of this traffic travels under stand in match_records.h, so a
 * change to a message concerns both places. The only logic here is TakeReward, which carries a
 * reward over into a player's result.
 */
#include "game/data/match_records.h"

#include "engine/data/record.h"

// The names are those of the struct's own members, so both must change together. The three
// builders are listed as well, although the struct wraps them in Local.
RECORD(Request31, SP, R, V, spStringBuilder, rStringBuilder, vStringBuilder, N, TI, P)
RECORD(Request32, W, I, PA, SP, B, D, F, N)
RECORD(Request33, I, PA, SP, B)
RECORD(Request34, W, I, N, SP)
RECORD(Request35, BulletId, HitPosition, Velocity)
RECORD(Request36, W)
RECORD(Request37, W)
RECORD(Request38, K)
RECORD(Request39, I, P)
RECORD(Request40, I, P, R)
RECORD(Request41, N, P)
RECORD(Request42, H)
RECORD(Request43, K, PID)
RECORD(Request44, T)
RECORD(Request45, IT)
RECORD(Request46, Id)
RECORD(Request47, HI)
RECORD(Respond35, P, N, HP, Position, Rotation)
RECORD(Respond36, N, SP, R, V)
RECORD(Respond37, N, SI, I, PA, SP, B, HP, D, F, C, V, KP, CP, OP, MP, DP)
RECORD(Respond38, N, I, PA, SP, B)
RECORD(Respond39, N, I, E, SP, H)
RECORD(Respond40, BulletId, HitPosition, Velocity)
RECORD(Respond41, T)
RECORD(Respond42, T, I, TC)
RECORD(Respond43, N)
RECORD(Respond44, N, E, P, A)
RECORD(Respond45, S, N, C)
RECORD(Respond46, N, I, P, H)
RECORD(Respond47, N, I, P, R)
RECORD(Respond48, N, HP, E, HE, OP)
RECORD(Respond49, N, H)
RECORD(Respond50, HP, TC)
RECORD(Respond51, N, ST, SI, HP)
RECORD(Respond52, H, N)
RECORD(Respond55, HP, WI, WE, IE, SP, TS, TId, TM, MId)
RECORD(Respond56, SI, TC)
RECORD(Respond57, N)
RECORD(Respond58, N)
RECORD(Respond59, N, HP)
RECORD(Respond60, AN, SN)
RECORD(Respond61, N, Id)
RECORD(Respond62, TH1, TH2, N)
RECORD(Respond63, TC1, TC2)
RECORD(Respond64, PO1, PO2)
RECORD(Respond65, TO1, TO2)
RECORD(Respond66, N)
RECORD(Respond67, STT)
RECORD(Data11, PI, N, IsScoreLocalPlayer, CID, TI, K, D, A, MP, EXP, G, SP, DUR, LG, RW, LS, LuckyCardDatas,
       HighestLastRank, VarnokStarPoint)
RECORD(Respond53, W, LP, GameOverResult, MW, ML, LocalPlayerScore)
RECORD(Respond54, Items, LST)
RECORD(PlayerInfo, Name, Team_Id, Result, Kill, Death, Assist, MP, EXP, Gold, Skill_Point, Reward)
RECORD(Respond86, Game_Id, Map_Id, Result, Infos, LimitGold)
RECORD(Data12, Player_Item_Id, Item_Type, Pack, Unit)
RECORD(Data13, Player_Item_Id, Unit)
RECORD(Data14, PI, Player_Item_Id_Weapons, Player_Item_Id_Consume, ItemLst, ItemPack, MaxCombo, TeamID,
       UserID, End_time, IsTut, N, K, D, A, MP, DUR, RW, ELO, LS, DailyQuestsData)
RECORD(Request49, resultUser, winner, MW, ML, GameId, MapId, Kills, Result, Start_time, End_time)
RECORD(Respond70, RW, EXP, G, SP, LG, LS)

void Data11::TakeReward(const Respond70& reward) {
    // These are all six fields that Respond70 lists. They replace the old values and are not added
    // to them, so taking the same reward twice changes nothing more. The rest of the result, such
    // as K, D and A, stays as it was.
    RW = reward.RW;
    EXP = reward.EXP;
    G = reward.G;
    SP = reward.SP;
    LG = reward.LG;
    LS = reward.LS;
}
