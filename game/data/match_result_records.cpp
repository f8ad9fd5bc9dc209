/*
 * Lists the fields of the match result records for RECORD, and lets a player's score take over
 * what the server grants after a match against bots.
 */
#include "game/data/match_result_records.h"

#include "engine/data/record.h"
#include "game/data/reward_records.h"

RECORD(Data11, PI, N, IsScoreLocalPlayer, CID, TI, K, D, A, MP, EXP, G, SP, DUR, LG, RW, LS, LuckyCardDatas,
       HighestLastRank, VarnokStarPoint)
RECORD(Respond53, W, LP, GameOverResult, MW, ML, LocalPlayerScore)
RECORD(Request45, IT)
RECORD(Respond54, Items, LST)
RECORD(PlayerInfo, Name, Team_Id, Result, Kill, Death, Assist, MP, EXP, Gold, Skill_Point, Reward)
RECORD(Respond86, Game_Id, Map_Id, Result, Infos, LimitGold)
RECORD(Data12, Player_Item_Id, Item_Type, Pack, Unit)
RECORD(Data13, Player_Item_Id, Unit)
RECORD(Data14, PI, Player_Item_Id_Weapons, Player_Item_Id_Consume, ItemLst, ItemPack, MaxCombo, TeamID,
       UserID, End_time, IsTut, N, K, D, A, MP, DUR, RW, ELO, LS, DailyQuestsData)
RECORD(Request49, resultUser, winner, MW, ML, GameId, MapId, Kills, Result, Start_time, End_time)
RECORD(Respond70, RW, EXP, G, SP, LG, LS, Gold, Gems, Experience, SkillPoints)

void Data11::TakeReward(const OfflineResultReply& reward) {
    // Each value replaces the old one, so a second call with the same reply adds nothing. The
    // reply's Gold, Gems, Experience and SkillPoints are totals and have no place in a score.
    RW = reward.RW;
    EXP = reward.EXP;
    G = reward.G;
    SP = reward.SP;
    LG = reward.LG;
    LS = reward.LS;
}
