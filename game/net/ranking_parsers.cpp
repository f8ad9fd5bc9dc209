#include "game/data/ranking_records.h"
#include "game/net/message_parsing.h"

void NetworkManager::RegisterRankingParsers() {
    Lend(NetworkKey::StarPoints, &NetworkManager::StarPointRespondData, [](StarPointsReply&) {
        if (PlayerData) PlayerData->UpdateVarnoksStarPoint();
    });

    Keep(NetworkKey::RankingConfig, &NetworkManager::RankingConfigRespondData,
         &RankingConfigReply::UpdateData);
    Keep(NetworkKey::PreviousRanks, &NetworkManager::PreviousRankRespondData,
         &PreviousRanksReply::SortPreviousRanking);
    Keep(NetworkKey::RankingResult, &NetworkManager::RankingResultRespondData, [](RankingResultReply& reply) {
        reply.SortResultRanking();
        for (const auto& ranking : reply.lstData) ranking->CalculateRankUser();
    });
    Keep(NetworkKey::RankingList, &NetworkManager::RankingListRespondData,
         &RankingListReply::GetLocalPlayerData);

    Keep(NetworkKey::RaceConfig, &NetworkManager::RaceConfigRespondData);
    Keep(NetworkKey::RaceResult, &NetworkManager::GetResultRaceRespondData);
    Keep(NetworkKey::RaceStandings, &NetworkManager::RaceStandingsRespondData);
    Keep(NetworkKey::JoinRace, &NetworkManager::RaceRewardRespondData, [](JoinRaceReply& reply) {
        if (PlayerData) PlayerData->G = reply.gold;
    });
}
