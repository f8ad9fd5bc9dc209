/*
 * Puts received rankings in order and finds the local player in them by name. The lists are sorted
 * before they are searched or changed. Races have their scores capped, achievements get their
 * pictures, and Respond89 moves a local player without a rank from the front to the end.
 */
#include "game/data/ranking_records.h"

#include "game/core/session_data.h"
#include "game/data/game_data.h"

namespace {

bool IsLocalPlayer(const std::string& name) {
    return SessionData::PlayerData && name == SessionData::PlayerData->N;
}

template <class Entry>
void SortByRank(std::vector<Shared<Entry>>& entries) {
    // Stable, so entries of equal rank keep the order in which they arrived.
    std::ranges::stable_sort(entries, {}, [](const auto& entry) { return entry->rank; });
}

/// The place of the local player, or what it was before when the list does not have him.
template <class Entry>
void FindLocalRank(const std::vector<Shared<Entry>>& entries, int& rank) {
    const auto found =
        std::ranges::find_if(entries, [](const auto& entry) { return IsLocalPlayer(entry->characterName); });
    if (found != entries.end()) rank = (*found)->rank;
}

void PrepareRacers(std::vector<Shared<RacerRecord>>& racers, int& localRank) {
    SortByRank(racers);
    const auto race = SessionData::Current->RaceConfigRespondData;
    for (const auto& racer : racers) {
        // With a targetPoint of 100 a score of 120 becomes 100. Without a race configuration the
        // scores stay as received.
        if (race) racer->score = std::min(racer->score, race->targetPoint);
    }
    FindLocalRank(racers, localRank);
}

}  // namespace

void Respond87::SortPreviousRanking() {
    SortAchievements(lstPreviousRank);
    for (const auto& achievement : lstPreviousRank) {
        const auto icons = GameData::RankAchiveIcons.find(achievement->rankType);
        // Without a picture for this type or place, achiveIcon stays as it is.
        if (icons == GameData::RankAchiveIcons.end()) continue;
        const auto icon = icons->second.find(achievement->rank);
        if (icon != icons->second.end()) achievement->achiveIcon = icon->second;
    }
}

void Data24::CalculateRankUser() {
    SortByRank(lstPlayer);
    FindLocalRank(lstPlayer, rank);
}

void Respond89::GetLocalPlayerData() {
    SortByRank(lstData);
    if (lstData.empty()) return;
    // Sorting puts rank 0 before the places from 1 on, so the first entry is enough to tell.
    if (lstData.front()->rank != 0) {
        const auto found = std::ranges::find_if(
            lstData, [](const auto& entry) { return IsLocalPlayer(entry->characterName); });
        if (found != lstData.end()) localPlyer = *found;
        return;
    }
    // The server lists a player without a rank first. He is shown last, when there is room.
    localPlyer = lstData.front();
    lstData.erase(lstData.begin());
    const auto config = SessionData::Current->RankingConfigRespondData;
    // With a limit of 100 and 99 others he is added at rank 100; with 100 others he is kept in
    // localPlyer alone. Without a configuration the limit is 0, so he is not added.
    if (std::ssize(lstData) >= (config ? config->MaxRank(rankType) : 0)) return;
    localPlyer->isLocalPlayerAdded = true;
    localPlyer->rank = static_cast<int>(lstData.size()) + 1;
    lstData.push_back(localPlyer);
}

void Respond92::UpdateData() { PrepareRacers(data->playerRaces, rank); }

void Respond93::UpdateData() { PrepareRacers(lstData, rank); }
