/*
 * Fills a score entry in two steps: Initialize finds the player by N in the network room, and
 * UpdateData copies the figures of his last battle.
 */
#include "game/data/match_records.h"

#include "game/data/data2.h"
#include "game/net/network_manager.h"

void Data11::Initialize() {
    IsScoreLocalPlayer = NetworkManager::PlayerData && N == NetworkManager::PlayerData->N;
    const auto found = NetworkManager::Instance->PlayersInRoom.find(N);
    if (found == NetworkManager::Instance->PlayersInRoom.end() || !found->second)
        return;  // he has left the room
    const auto& player = *found->second;
    TI = player.TI;
    CID = player.CID;
    HighestLastRank = player.HighestLastRank;
    VarnokStarPoint = player.VarnokStarPoint;
}

// ScoreLastBattle is read without a test and must be set; the constructor of Data2 creates one.
void Data11::UpdateData(const Data2& player) {
    TI = player.TI;
    K = player.ScoreLastBattle->K;
    D = player.ScoreLastBattle->D;
    A = player.ScoreLastBattle->A;
    MP = player.ScoreLastBattle->MP;
}
