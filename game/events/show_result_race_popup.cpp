/*
 * Fills the popup that ends a race with the player's own place and prize and with a list of the
 * racers. Show works in a fixed order: LoadResult fetches the reply and the prize tiers, and the
 * two steps after it read them. Each call of FindRewards overwrites currentRewards, so its content
 * has to be used before the next rank is looked up.
 */
#include "game/events/show_result_race_popup.h"

#include "engine/data/format.h"
#include "game/core/localize_system.h"
#include "game/data/ranking_records.h"
#include "game/events/race_system.h"
#include "game/net/network_manager.h"
#include "game/rewards/switching.h"
#include "game/texts/race.h"
#include "game/ui/rows.h"

COMPONENT(ShowResultRacePopup, rank, goldSprite, gemSprite, iconReward, numberReward, reward, rewardSsended,
          title, content, playerRaceItem, Click_Confirm)

void ShowResultRacePopup::Show(bool, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(false, std::move(data), std::move(onClosed), false);
    LoadResult();
    ShowResultRank();
    FillResultList();
}

void ShowResultRacePopup::LoadResult() {
    result = NetworkManager::Instance->GetResultRaceRespondData;
    rewardTiers = RaceSystem::Instance->rewardTiers;
}

void ShowResultRacePopup::ShowResultRank() {
    FindRewards(result->rank);
    SwitchAll({reward, rewardSsended}, !currentRewards.empty());
    // Only the first prize of the place is pictured; with none, both reward objects are hidden.
    if (!currentRewards.empty()) ShowReward(*currentRewards[0]);
    rank->text = Format(LocalizeSystem::GetText(StringKey::Top_Race), result->rank);
    if (RaceSystem::Instance->currentRaceType == RaceType::SCORE)
        title->text = LocalizeSystem::GetText(StringKey::Score_Finish);
}

void ShowResultRacePopup::ShowReward(const PrizeRecord& reward) {
    iconReward->sprite = PictureOf(reward, goldSprite, gemSprite);
    numberReward->text = AmountOf(reward, "x{0}");
}

void ShowResultRacePopup::FillResultList() {
    const auto& players = result->data->playerRaces;
    if (!players.empty()) FindRewards(players[0]->rank);
    // The first player's score and prizes decide the layout that is handed to each row.
    const int scoreLayout = players.empty() ? 0 : ScoreLayout(players[0]->score);
    const int rewardLayout = RewardLayout(currentRewards);
    FillRows(raceItems, playerRaceItem, content, players, [&](PlayerRaceItem& row, const auto& player) {
        FindRewards(player->rank);
        row.SetData(*player, scoreLayout, rewardLayout, currentRewards);
    });
    ScrollToOwn(players);
}

void ShowResultRacePopup::ForgetResults() {
    // The manager may hold another reply by now than the one kept since LoadResult, so both lists
    // are emptied.
    result->data->playerRaces.clear();
    NetworkManager::Instance->GetResultRaceRespondData->data->playerRaces.clear();
}

void ShowResultRacePopup::Click_Confirm() { Claim(NetworkKey::RaceResultSeen); }
