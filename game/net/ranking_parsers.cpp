#include "game/data/ranking_records.h"
#include "game/net/message_parsing.h"

void NetworkManager::RegisterRankingParsers() {
    Lend(NetworkKey::StarPoints, &NetworkManager::StarPointRespondData, [](Respond20&) {
        if (PlayerData) PlayerData->UpdateVarnoksStarPoint();
    });

    Keep(NetworkKey::RankingConfig, &NetworkManager::RankingConfigRespondData, &Respond90::UpdateData);
    Keep(NetworkKey::PreviousRanks, &NetworkManager::PreviousRankRespondData,
         &Respond87::SortPreviousRanking);
    Keep(NetworkKey::RankingResult, &NetworkManager::RankingResultRespondData, [](Respond88& reply) {
        reply.SortResultRanking();
        for (const auto& ranking : reply.lstData) ranking->CalculateRankUser();
    });
    Keep(NetworkKey::RankingList, &NetworkManager::RankingListRespondData, &Respond89::GetLocalPlayerData);

    Keep(NetworkKey::RaceConfig, &NetworkManager::RaceConfigRespondData);
    Keep(NetworkKey::RaceResult, &NetworkManager::GetResultRaceRespondData);
    Keep(NetworkKey::RaceStandings, &NetworkManager::RaceStandingsRespondData);
    Keep(NetworkKey::JoinRace, &NetworkManager::RaceRewardRespondData, [](Respond94& reply) {
        if (PlayerData) PlayerData->G = reply.gold;
    });
}
