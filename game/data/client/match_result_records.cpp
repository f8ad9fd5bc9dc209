/*
 * Fills a score entry from the players that the session holds, found by N, and later from the
 * score of the last battle.
 */
#include "game/data/match_result_records.h"

#include "game/core/session_data.h"

void Data11::Initialize() {
    // Set before the lookup, so it holds for an entry whose player is not found as well.
    IsScoreLocalPlayer = SessionData::PlayerData && N == SessionData::PlayerData->N;
    const auto found = SessionData::Current->PlayersInRoom.find(N);
    if (found == SessionData::Current->PlayersInRoom.end() || !found->second) return;  // he has left the room
    const auto& player = *found->second;
    TI = player.TI;
    CID = player.CID;
    HighestLastRank = player.HighestLastRank;
    VarnokStarPoint = player.VarnokStarPoint;
}

void Data11::UpdateData(const CharacterRecord& player) {
    TI = player.TI;
    K = player.ScoreLastBattle->K;
    D = player.ScoreLastBattle->D;
    A = player.ScoreLastBattle->A;
    MP = player.ScoreLastBattle->MP;
}
