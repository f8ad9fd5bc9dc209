/*
 * Fills a row of the race board through the steps of PlaceRow, with medals for the first three
 * places and plain numbers below.
 */
#include "game/events/player_race_item.h"

#include "game/common/common_utils.h"
#include "game/data/ranking_records.h"

COMPONENT(PlayerRaceItem, Place1, Place2, Place3)

void PlayerRaceItem::SetData(const RacerRecord& entry, int scoreLayout, int rewardLayout,
                             const RewardList& rewards) {
    ShowPlayer(entry.characterName, entry.characterID);
    ShowScore(entry.score, scoreLayout, rewardLayout, rewards);
    const std::array medals = {Place1, Place2, Place3};
    // The lower bound matters too: a rank of 0 would read before the array, and is shown as "0"
    // instead.
    if (entry.rank >= 1 && entry.rank <= std::ssize(medals)) {
        ShowPlace(medals[entry.rank - 1]);
    } else {
        ShowPlace(std::to_string(entry.rank));
    }
    object->SetActive(true);
}

void PlayerRaceItem::ShowReward(const PrizeRecord& reward) {
    // The class name is needed: the override above hides the overload with an amount.
    PlaceRow::ShowReward(
        reward, IsMoney(reward) ? CommonUtils::FormatNumber(reward.unit) : std::to_string(reward.unit));
}
